export { CommentInput } from './CommentInput';
export { MomentActions } from './MomentActions';
export { MomentAuthorRow } from './MomentAuthorRow';
export { getMomentCardType, MomentCard } from './MomentCard';
export { MomentStatusLine, ImageStatusOverlay } from './MomentStatusLine';
export { UploadedImage } from './UploadedImage';
export { useMomentUserLookup } from './userInfo';
export { useTimeAgo } from './useTimeAgo';
