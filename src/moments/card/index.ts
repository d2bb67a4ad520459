export { CommentInput } from './CommentInput';
export { MomentActions } from './MomentActions';
export { MomentAuthorRow } from './MomentAuthorRow';
export { getMomentCardType, MomentCard } from './MomentCard';
export { MomentStatusLine, ImageStatusOverlay } from './MomentStatusLine';
export { UploadedMomentImage } from './UploadedMomentImage';
export { useMomentUserLookup } from './useMomentUserLookup';
export { useTimeAgo } from './useTimeAgo';
