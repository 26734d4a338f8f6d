/*
 * Builds the payloads of sample messages and the media to which some of them point. `samples`
 * pairs the title of each kind with a builder; `compose` runs one and adds the flag with which to
 * post the result, while `digest` goes the other way, from a payload's type to a title. `history`
 * packs many messages into a single one. Nothing is stored here: the server is only asked for the
 * message to quote, and the caller posts what it gets.
 */
import { MessageContentType, PersistFlag } from '@/vesk/codes'
import { toBinary } from '@/vesk/contents/binary'
import type { Place } from '@/vesk/browser/wire'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { ownFiles } from '../paths'
import type { ChatServer } from './server'
import spindle from './spindle.webm?inline'

/* What people send each other, in the form in which it travels. */

const picture = (path: string) => `${ownFiles}pictures/${path}.svg`

/** Four seconds of a machine's hum. */
export function voice() {
  const [rate, seconds] = [8000, 4]
  // A WAV header takes 44 bytes, and one byte for each sample follows: 44 + 8000 * 4 = 32044. The
  // fill value 128 is silence in unsigned 8-bit sound.
  const file = Buffer.alloc(44 + rate * seconds, 128)
  file.write('RIFF')
  // RIFF counts what comes after this field, so the first eight bytes are left out: 32036.
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  // Two 16-bit fields at 20 and 22: format 1 is plain PCM, and there is 1 channel.
  for (const [place, value] of [1, 1].entries()) file.writeUInt16LE(value, 20 + place * 2)
  file.writeUInt32LE(rate, 24)
  // Bytes per second equal the sample rate only because a sample is one byte on one channel.
  // Stereo or 16 bits would change this field, the two below and the length of the data.
  file.writeUInt32LE(rate, 28)
  file.writeUInt16LE(1, 32)
  file.writeUInt16LE(8, 34)
  file.write('data', 36)
  file.writeUInt32LE(rate * seconds, 40)
  for (let index = 0; index < rate * seconds; index++) {
    // Two sines of about 141 and 289 Hz at this rate. Together they stay within 1.5 either way and
    // the swelling factor below within 0 and 2, so a sample moves at most 30 * 1.5 * 2 = 90 away
    // from 128 and can't wrap around in its byte.
    const tone = Math.sin(index / 9) + Math.sin(index / 4.4) / 2
    file[44 + index] = 128 + 30 * tone * (1 + Math.sin(index / 900))
  }
  return file
}

/**
 * The inlined import is a data URL; its Base64 part begins after the comma.
 */
export const video = () => Buffer.from(spindle.split(',')[1]!, 'base64')

const thumbnail =
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAMAgMAAAAWidUSAAAADFBMVEXr8fw+VIV5irG+y+XmeXFPAAAACXBIWXMAAAsTAAALEwEAmpwYAAAAHUlEQVQI12NgQAP/PwCJqT5wwgFIrOoBEsYG6EoByWAGIGA30TIAAAAASUVORK5CYII='

/**
 * The samples route answers any name with a file, so the `file` sample may put its own text into
 * the address.
 */
const file = (name: string) => `${ownFiles}chat/samples/${name}`

/** What a text answers. */
interface Quoted {
  uid: string
  sender: string
  name: string
  digest: string
}

/**
 * `digest` calls each builder with an empty text and nothing to quote just to learn the type, so
 * builders must cope with that and have no side effects.
 */
type Sample = [title: string, build: (text: string, quoted?: Quoted) => MessagePayload]

/**
 * Order matters where kinds share a type: `text`, `quote` and `mention` are all Text, and `digest`
 * takes the title of the first. `satisfies` keeps the keys literal, from which `SampleName` is
 * derived.
 */
const samples = {
  text: ['文字', text => ({ type: MessageContentType.Text, searchableContent: text })],
  quote: [
    '引用回复',
    (text, quoted) => ({
      type: MessageContentType.Text,
      searchableContent: text,
      ...(quoted && {
        binaryContent: toBinary(
          { quote: { u: quoted.uid, i: quoted.sender, n: quoted.name, d: quoted.digest.slice(0, 48) } },
          'u',
        ),
      }),
    }),
  ],
  mention: [
    '@所有人',
    text => ({ type: MessageContentType.Text, searchableContent: `@所有人 ${text}`, mentionedType: 2 }),
  ],
  picture: [
    '图片',
    () => ({
      type: MessageContentType.Image,
      mediaType: 1,
      remoteMediaUrl: picture('devices/machining-centre'),
      binaryContent: thumbnail,
    }),
  ],
  voice: [
    '语音',
    () => ({
      type: MessageContentType.Voice,
      mediaType: 2,
      remoteMediaUrl: file('voice.wav'),
      content: JSON.stringify({ duration: 4 }),
    }),
  ],
  video: [
    '视频',
    () => ({
      type: MessageContentType.Video,
      mediaType: 3,
      remoteMediaUrl: file('spindle.webm'),
      binaryContent: thumbnail,
      content: JSON.stringify({ d: 3, duration: 3 }),
    }),
  ],
  file: [
    '文件',
    text => ({
      type: MessageContentType.File,
      mediaType: 4,
      searchableContent: `${text}.txt`,
      content: '86',
      remoteMediaUrl: file(`${encodeURIComponent(text)}.txt`),
    }),
  ],
  sticker: [
    '表情',
    () => ({
      type: MessageContentType.Sticker,
      mediaType: 4,
      remoteMediaUrl: picture('people/2'),
      binaryContent: toBinary({ x: 200, y: 200 }),
    }),
  ],
  location: [
    '位置',
    text => ({
      type: MessageContentType.Location,
      searchableContent: text,
      binaryContent: thumbnail,
      content: JSON.stringify({ lat: 31.700936, long: 119.942817 }),
    }),
  ],
  link: [
    '链接',
    text => ({
      type: MessageContentType.Link,
      searchableContent: text,
      binaryContent: toBinary({ d: '点击查看详情', u: 'https://example.com/spindle', t: '' }),
    }),
  ],
  card: [
    '名片',
    () => ({
      type: MessageContentType.UserCard,
      content: '7804-4',
      binaryContent: toBinary({ t: 0, n: '13800000304', d: '邬青松', p: '', f: '' }),
    }),
  ],
  longText: ['纯文本', text => ({ type: MessageContentType.P_Text, searchableContent: text })],
  invitation: [
    '会议邀请',
    text => ({
      type: MessageContentType.CONFERENCE_CONTENT_TYPE_INVITE,
      content: 'conference-1',
      binaryContent: toBinary({ h: '7801-4', s: 0, t: text, d: '', audience: 0, advanced: 0, a: 1, p: '' }),
    }),
  ],
  call: [
    '通话记录',
    () => ({
      type: MessageContentType.VOIP_CONTENT_TYPE_START,
      content: 'call-1',
      binaryContent: toBinary({ c: 0, e: 0, s: 7, a: 1, ts: ['1001-1'], t: '1001-1', p: '' }),
    }),
  ],
  tip: ['提示', text => ({ type: MessageContentType.Tip_Notification, content: text })],
  unknown: ['未知类型', text => ({ type: MessageContentType.Rich_Notification, content: text })],
} satisfies Record<string, Sample>

export type SampleName = keyof typeof samples

/**
 * Kinds that are kept but sent without the counting flag.
 */
const notCounted: readonly string[] = ['longText', 'call', 'tip', 'unknown'] satisfies SampleName[]

export const sampleTitles = Object.entries(samples).map(
  ([name, [title]]) => [name as SampleName, title] as const,
)

/** A message in one line. */
export function digest({ type, searchableContent }: MessagePayload) {
  // A voice message has no searchable text and becomes `[语音]`. A type that no sample builds, such
  // as a recalled message, becomes `[通知]`.
  const sample = Object.values<Sample>(samples).find(([, build]) => build('').type === type)
  return searchableContent || `[${sample?.[0] ?? '通知'}]`
}

/** The last message that somebody else has written there. */
function findQuoted({ messagesOf, people }: ChatServer, from: string, place: Place): Quoted | undefined {
  // `messagesOf` returns only what `from` may see, oldest first. Without a message by somebody
  // else the result is undefined, and `quote` turns into a plain text.
  const last = messagesOf(from, place).findLast(({ sender }) => sender !== from)
  return (
    last && {
      uid: last.uid,
      sender: last.sender,
      name: people.nameOf(last.sender),
      digest: digest(last.content),
    }
  )
}

/** What somebody writes in a conversation. */
export function compose(server: ChatServer, from: string, place: Place, name: SampleName, text = '') {
  // The declared type gives all builders one signature; otherwise the differing parameter lists of
  // the samples would form a union.
  const build: Sample[1] = samples[name][1]
  const flag = notCounted.includes(name) ? PersistFlag.Persist : PersistFlag.Persist_And_Count
  return { content: build(text, name === 'quote' ? findQuoted(server, from, place) : undefined), flag }
}

/** A chat history, as somebody forwards it. */
export function history(
  title: string,
  parts: { sender: string; target: string; text: string; time: number }[],
) {
  // The uid is the time shifted left by 20 bits. For a present-day time that is far above 2^53,
  // hence the BigInt and the string. It depends on the time alone, so each part needs a time of
  // its own.
  const ms = parts.map(({ sender, target, text, time }, index) => ({
    uid: `${BigInt(time) << 20n}`,
    type: 0,
    target,
    line: 0,
    from: sender,
    tos: '',
    direction: index % 2,
    status: 6,
    serverTime: String(time),
    ctype: 1,
    csc: text,
  }))
  return {
    type: MessageContentType.Composite_Message,
    content: title,
    searchableContent: parts.map(({ text }) => `${text} `).join(''),
    binaryContent: toBinary({ ms }, 'uid', 'serverTime'),
  } satisfies MessagePayload
}
