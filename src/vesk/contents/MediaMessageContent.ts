import { toAddress } from '@/platform/toAddress'
import { Config } from '../config'
import { MessageContent, type MessagePayload } from './MessageContent'

/** A file as the phone's pickers describe it. */
export interface PickedFile {
  path?: string
  name?: string
  size?: number
}

/** The base of contents that carry a file. */
export class MediaMessageContent extends MessageContent {
  file?: PickedFile | string
  /** Where the file lies once it is uploaded, and where on this phone. */
  remotePath = ''
  localPath = ''
  mediaType: number

  constructor(type: number, mediaType = 0, fileOrLocalPath?: PickedFile | string, remotePath = '') {
    super(type)
    this.mediaType = mediaType
    if (!fileOrLocalPath || (typeof fileOrLocalPath === 'string' && !fileOrLocalPath.startsWith('http'))) {
      this.localPath = fileOrLocalPath || ''
      this.remotePath = remotePath
      return
    }
    this.file = fileOrLocalPath
    if (typeof fileOrLocalPath === 'string') return
    const { path = '', name = '' } = fileOrLocalPath
    // Some pickers give the folder alone.
    this.localPath = path && !path.includes(name) ? path + name : path
  }

  /** From where it can be shown and played: until the file is uploaded, it lies on this phone alone. */
  get address() {
    return this.remotePath || toAddress(this.localPath)
  }

  override encode(): MessagePayload {
    const { localPath, remotePath, mediaType } = this
    return { ...super.encode(), localMediaPath: localPath, remoteMediaUrl: remotePath, mediaType }
  }

  override decode(payload: MessagePayload) {
    super.decode(payload)
    this.localPath = payload.localMediaPath ?? ''
    this.remotePath = Config.urlRedirect(payload.remoteMediaUrl ?? '')
    this.mediaType = payload.mediaType ?? this.mediaType
  }
}
