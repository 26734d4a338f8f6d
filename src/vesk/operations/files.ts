/*
 * Lists, searches and deletes the records of sent files, gets addresses for media, and uploads or
 * chooses a file. Each request goes to the client, and its result comes through callbacks and not
 * as a return value. Lists pass through `toFileRecords` on their way, so callers get models and
 * never the client's JSON. Uids are accepted in all forms of `Long` and converted just before they
 * cross.
 */
import { fileToDataUrl } from '@/platform/file'
import type { Answer, ChosenFile, Failure, SentFileRecord } from '../client/ChatClient'
import { client } from '../client/client'
import { ErrorCode } from '../codes'
import { type Conversation, toConversation } from '../conversation'
import type { Json } from '../json'
import { type Long, longValue } from '../long'
import { FileRecord } from '../models/conversations'
import { type Answers, answers, answersAs, items, text, uid, untilDeparture } from './helpers'

// Files that were sent, newest first

const toFileRecords = (json: Json<SentFileRecord[]>) =>
  items(json).map(record => {
    // The fields are picked one by one, so whatever else a record holds stays out of the model. A
    // record without a nested conversation carries the conversation's fields itself, and then
    // serves as the source for it.
    const { userId, name, url, size, downloadCount, timestamp } = record
    return Object.assign(new FileRecord(), {
      userId,
      conversation: toConversation(record.conversation ?? (record as Required<SentFileRecord>)),
      messageUid: longValue(record.messageUid),
      name,
      url,
      size,
      downloadCount,
      timestamp,
    })
  })

/**
 * `answersAs` takes the converter first and then the caller's pair of success and failure; the
 * other lists below do the same.
 */
export const getConversationFileRecords = (
  conversation: Conversation,
  fromUser: string,
  beforeUid: Long,
  count: number,
  ...done: Answers<FileRecord[]>
) =>
  client.getConversationFiles(
    text(conversation),
    fromUser,
    uid(beforeUid),
    count,
    ...answersAs(toFileRecords, ...done),
  )
export const getMyFileRecords = (beforeUid: Long, count: number, ...done: Answers<FileRecord[]>) =>
  client.getMyFiles(uid(beforeUid), count, ...answersAs(toFileRecords, ...done))
/** Without a conversation it searches all of them. */
export const searchFiles = (
  keyword: string,
  conversation: Conversation | null | undefined,
  fromUser: string,
  beforeUid: Long,
  count: number,
  ...done: Answers<FileRecord[]>
) =>
  client.searchFiles(
    keyword,
    conversation ? text(conversation) : '',
    fromUser,
    uid(beforeUid),
    count,
    ...answersAs(toFileRecords, ...done),
  )
export const searchMyFiles = (
  keyword: string,
  beforeUid: Long,
  count: number,
  ...done: Answers<FileRecord[]>
) => client.searchMyFiles(keyword, uid(beforeUid), count, ...answersAs(toFileRecords, ...done))
export const deleteFileRecord = (messageUid: Long, ...done: Answers) =>
  client.deleteFileRecord(uid(messageUid), ...answers(...done))

// Addresses; `mediaType` is one of `MessageContentMediaType`

export const isSupportBigFilesUpload = () => client.isSupportBigFilesUpload()
/**
 * The client answers with one array of four values, which is spread over the arguments of
 * `success`; their order here must stay that of the array.
 */
export const getUploadMediaUrl = (
  fileName: string,
  mediaType: number,
  contentType: string,
  success?: (uploadUrl: string, remoteUrl: string, backupUploadUrl: string, serverType: number) => void,
  fail?: Failure,
) =>
  client.getUploadMediaUrl(
    fileName,
    mediaType,
    contentType,
    ...answers((urls: [string, string, string, number]) => success?.(...urls), fail),
  )
/**
 * The answer is again an array, here of the address and its backup.
 */
export const getAuthorizedMediaUrl = (
  messageUid: Long,
  mediaType: number,
  mediaPath: string,
  success?: (url: string, backupUrl: string) => void,
  fail?: Failure,
) =>
  client.getAuthorizedMediaUrl(
    uid(messageUid),
    mediaType,
    mediaPath,
    ...answers((urls: [string, string]) => success?.(...urls), fail),
  )

/** Uploads a small file: one of the phone, a "data:" address or plain base64. Gives the address where it lies. */
export async function uploadMedia(
  fileName: string,
  fileOrData: string | { path: string },
  mediaType: number,
  success?: Answer<string>,
  fail?: Failure,
  progress?: (uploaded: number, total: number) => void,
) {
  // Made outside the `try`, because the `catch` needs the same pair to report a failure.
  const done = answers(success, fail)
  const onProgress = untilDeparture((uploaded: number, total: number) => progress?.(uploaded, total))
  try {
    // A string is taken for the contents themselves, never for a path; a file of the phone has to
    // come as an object with its `path`.
    const data = typeof fileOrData === 'string' ? fileOrData : await fileToDataUrl(fileOrData.path)
    // The client gets bare base64: "data:image/png;base64,AAAA" becomes "AAAA". Plain base64 has
    // no comma and passes unchanged.
    const base64 = data.includes('base64,') ? data.slice(data.indexOf(',') + 1) : data
    // The call isn't awaited, so the promise may resolve before the upload ends; only `success` or
    // `fail` tells the result.
    client.uploadMedia(fileName, base64, mediaType, ...done, onProgress)
  } catch (error) {
    // The cause is logged here because `fail` gets no more than a code.
    console.error(error)
    // The second of the pair is the failure. A file that can't be read ends here, as does an error
    // that the client's call throws, so the promise doesn't reject for them.
    done[1](ErrorCode.kEcServerInvalidData)
  }
}

/** Lets the user choose a file of the phone; `type` is "all" or a kind of file. */
export const chooseFile = (type: string, success?: Answer<ChosenFile>, fail?: (error: unknown) => void) =>
  client.chooseFile(
    type,
    untilDeparture(file => success?.(file)),
    untilDeparture(error => fail?.(error)),
  )
