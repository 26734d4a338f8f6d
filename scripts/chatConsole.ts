/*
 * Gives a prompt at which the chat library can be called by typed commands. Each line is split
 * into words, looked up in a table of commands and checked for enough words; then the command runs
 * and its answer is printed. Signing in is a command of its own, `init`, which also starts the
 * printing of connection changes and incoming messages. Those can therefore appear at any moment,
 * between or during other commands.
 */
import { start } from 'node:repl'
import { openBrowserClient } from '@/vesk/browser/openBrowserClient'
import { Config } from '@/vesk/config'
import { TextMessageContent } from '@/vesk/contents/text'
import { Conversation } from '@/vesk/conversation'
import { EventType } from '@/vesk/events'
import { VeskManager } from '@/vesk/VeskManager'

/*
 * Drives the chat library by hand, against the sandbox of an app that runs: as 周启衡, or as whoever is named, for example
 * by `npm run chat -- 1004-1`. Any other word than a command lists the commands.
 */

const [userId = '1001-1', address = `http://localhost:${process.env.PORT || 5173}`] = process.argv.slice(2)

/**
 * Takes the label first and the answer later, so that `print('done')` can be handed over as a
 * callback. Only null and undefined print as nothing; 0 and false are shown.
 */
const print = (label: string) => (answer?: unknown) => console.log(label, answer ?? '')

/** Most commands begin with a conversation. */
const at =
  (run: (conversation: Conversation, ...words: string[]) => unknown) =>
  (type: string, target: string, line: string, ...words: string[]) =>
    run(new Conversation(Number(type), target, Number(line)), ...words)

/**
 * Any other word, and a missing one, means false.
 */
const isTrue = (word?: string) => word === 'true' || word === '1'
/**
 * A word left out stays undefined; it must not become a list with NaN in it. `2` becomes `[2]`.
 */
const listOf = (word?: string) => (word === undefined ? undefined : [Number(word)])

/**
 * Signs in with a token made from the part of the user id before the dash: `1001-1` gives
 * `im.1001`.
 */
function init() {
  // Without this, a second `init` would print each event twice.
  VeskManager.eventEmitter.removeAllListeners()
  VeskManager.eventEmitter.on(EventType.ConnectionStatusChanged, print('connection status'))
  VeskManager.eventEmitter.on(EventType.ReceiveMessage, print('received'))
  return VeskManager.connect(userId, `im.${userId.split('-')[0]}`)
}

/** What each command takes (in brackets what may be left out), what it is for, and what it does. */
const commands: Record<string, [words: string, help: string, run: (...words: string[]) => unknown]> = {
  init: ['', 'signs in, and tells what happens', init],
  getConversationList: [
    '',
    'lists the conversations',
    () => VeskManager.getConversationList([0, 1, 2, 3], [0, 1]),
  ],
  deleteConversation: [
    'type target line',
    'takes a conversation out of the list',
    at(place => VeskManager.removeConversation(place)),
  ],
  setConversationTop: [
    'type target line isTop',
    'pins a conversation',
    at((place, top) => VeskManager.setConversationTop(place, isTrue(top), print('done'), print('error'))),
  ],
  setConversationSilent: [
    'type target line isSilent',
    'mutes a conversation',
    at((place, silent) =>
      VeskManager.setConversationSlient(place, isTrue(silent), print('done'), print('error')),
    ),
  ],
  searchConversation: [
    'keyword [type] [line]',
    'finds conversations',
    (keyword, type, line) => VeskManager.searchConversation(keyword!, listOf(type), listOf(line)),
  ],
  getUnreadCount: ['', 'counts what is unread', () => VeskManager.getUnreadCount()],
  getConversationInfo: [
    'type target line',
    'shows a conversation',
    at(place => VeskManager.getConversationInfo(place)),
  ],
  sendMessage: [
    'type target line',
    'sends a text',
    at(place =>
      VeskManager.sendConversationMessage(
        place,
        new TextMessageContent('txt message content'),
        [],
        print('stored as'),
        null,
        print('sent as'),
        print('error'),
      ),
    ),
  ],
  geConversationUnreadCount: [
    'type target line',
    'counts what is unread in a conversation',
    at(place => VeskManager.getConversationUnreadCount(place)),
  ],
  clearConversationUnreadStatus: [
    'type target line',
    'marks a conversation as read',
    at(place => VeskManager.clearConversationUnreadStatus(place)),
  ],
  getConversationMessages: [
    'type target line',
    'shows the newest messages',
    at(place => VeskManager.getMessages(place)),
  ],
  clearConversation: [
    'type target line',
    'empties a conversation on this phone',
    at(place => VeskManager.clearMessages(place)),
  ],
  deleteMessage: [
    'messageId',
    'deletes a message on this phone',
    messageId => VeskManager.deleteMessage(Number(messageId)),
  ],
  searchMessage: [
    'keyword',
    'finds messages in all conversations',
    keyword =>
      VeskManager.getConversationList([0, 1, 2, 3], [0, 1]).flatMap(({ conversation }) =>
        VeskManager.searchMessage(conversation, keyword!),
      ),
  ],
  searchConversationMessage: [
    'type target line keyword',
    'finds messages in a conversation',
    at((place, keyword) => VeskManager.searchMessage(place, keyword!)),
  ],
}

function help() {
  for (const [name, [words, help]] of Object.entries(commands))
    console.log(`${name} ${words}`.padEnd(60), help)
}

async function answer(input: string) {
  // Words are split at white space, so no argument can contain a space.
  const [name = '', ...words] = input.trim().split(/\s+/)
  if (!name) return
  // Looks at own keys only, or a word such as `toString` would be found on the prototype and taken
  // for a command.
  if (!Object.hasOwn(commands, name)) return help()
  const [wanted, , run] = commands[name]!
  // Counts only the words without brackets: `keyword [type] [line]` needs one, and a command with
  // an empty list needs none. Surplus words are passed on to the command.
  if (words.length < wanted.split(' ').filter(word => /^\w/.test(word)).length)
    print('usage:')(`${name} ${wanted}`)
  else print(name)(await run(...words))
}

// Node keeps nothing: each start is a new phone.
globalThis.localStorage ??= { setItem() {}, getItem: () => null, removeItem() {} } as unknown as Storage

// The server's address is set before the client is opened and handed to the library. `connect` is
// called only by the `init` command.
Config.config({ IM_SERVER_HOST: `${address}/sandbox/chat` })
VeskManager.init(await openBrowserClient())

start({
  prompt: 'vesk$ ',
  // Replaces Node's evaluation of JavaScript. `done` is called once the command has settled, which
  // brings the prompt back; a failure goes to the REPL, which shows it and carries on. The answer
  // is already printed, so the result is undefined and stays unshown.
  eval: (input, _context, _file, done) =>
    void answer(input).then(
      () => done(null, undefined),
      (error: Error) => done(error, undefined),
    ),
  ignoreUndefined: true,
  // Completes command names only: `getC` offers `getConversationList`, `getConversationInfo` and
  // `getConversationMessages`. After the first space nothing matches any more.
  completer: (line: string) => [Object.keys(commands).filter(name => name.startsWith(line)), line],
}).on('exit', () => process.exit())
