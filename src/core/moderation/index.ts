export { confirmAvatarUploadForAudit } from './confirmAvatarUpload';
export { pickImg, PICKING_TOAST } from './pickImg';
export * from './textChecks';
export { useAudit } from './useAudit';
