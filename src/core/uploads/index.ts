export { getUploadedFiles, uploadJson, type UploadedFile } from './backups';
export {
  checkImage,
  DEFAULT_AUDIT_GROUP_ID,
  shouldSkipAudit,
  type CheckedImage,
} from './checkImage';
export * from './storedObjects';
export { uploadAudioFile, uploadImage, type StoredFile, type UploadReply } from './upload';
