export { confirmAvatarUploadForAudit } from './confirmAvatarUpload';
export { pickImg, IMAGE_UPLOAD_TOAST } from './pickImg';
export { pickImgOrShowError } from './pickImgOrShowError';
export * from './textChecks';
export { useAudit } from './useAudit';
