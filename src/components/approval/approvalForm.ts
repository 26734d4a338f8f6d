import type { CopyUser, UploadedFile } from '@/common/api'

export interface ApprovalCopyUser extends CopyUser {
  /** Named by the flow; nobody can take such a person out. */
  default?: boolean
}

/** What a person adds to a decision. The host owns it and may keep fields of its own in it. */
export interface ApprovalForm {
  files?: (UploadedFile & { url?: string })[]
  remark?: string
  defaultUserList?: ApprovalCopyUser[]
  copyUserList?: ApprovalCopyUser[]
}
