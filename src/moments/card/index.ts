export { CommentInput } from './CommentInput';
export { MomentActions } from './MomentActions';
export { MomentAuthor } from './MomentAuthor';
export { MomentCard } from './MomentCard';
export { MomentStatusLine, PictureOverlay } from './MomentStatusLine';
export { UploadedPicture } from './UploadedPicture';
export { useUserInfo } from './userInfo';
export { useTimeAgo } from './useTimeAgo';
