export { confirmAvatarUploadForAudit } from './confirmAvatarUpload';
export { pickImg, IMAGE_UPLOAD_TOAST_OPTIONS } from './pickImg';
export { pickImageOrShowError } from './pickImageOrShowError';
export * from './textChecks';
export { useAudit } from './useAudit';
