export { confirmAvatarUploadForAudit } from './confirmAvatarUpload';
export { pickImg } from './pickImg';
export * from './textChecks';
export { useAudit } from './useAudit';
