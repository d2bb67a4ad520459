export { CommentInput } from './CommentInput';
export { formatMomentTime } from './formatMomentTime';
export { MomentActions } from './MomentActions';
export { MomentAuthor } from './MomentAuthor';
export { MomentCard } from './MomentCard';
export { MomentStatusLine, ReEditOverlay } from './MomentStatusLine';
export { useUserInfo } from './userInfo';
