export { getUploadedFiles, uploadJson, type BackupFile } from './backups';
export {
  checkImage,
  DEFAULT_AUDIT_GROUP_ID,
  shouldSkipAudit,
  type ImageCheckResult,
} from './checkImage';
export * from './storedObjects';
export { getSoundUrl } from '@/platform/audio/soundPaths';
export { uploadAudioFile, uploadImage, type StoredFile, type UploadResponse } from './upload';
