export { confirmAvatarUploadForAudit } from './confirmAvatarUpload';
export { pickImg } from './pickImg';
export { pickAndSaveImage } from './pickAndSaveImage';
export * from './textChecks';
export { useAudit } from './useAudit';
