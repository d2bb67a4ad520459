export { communityPostContent } from './communityPostContent';
export { PostList } from './PostList';
export { showRefreshFailure } from './refreshFailure';
export { useCommunityTracking, type CommunityTracking } from './useCommunityTracking';
export { useOpenAuthor } from './useOpenAuthor';
export { useOpenPost } from './useOpenPost';
export { useRefreshReport } from './useRefreshReport';
