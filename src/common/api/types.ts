/** A file in object storage, as records sent to the backend carry it. */
export interface UploadedFile {
  viewPath: string
  archivePath: string
}
