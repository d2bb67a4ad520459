export { communityPostContent } from './communityPostContent';
export { PostList } from './PostList';
export { shouldShowRefreshError, reportNewPosts, reportRefreshFailure } from './refreshTracking';
export { useCommunityTracking, type CommunityTracking } from './useCommunityTracking';
export { useOpenAuthor } from './useOpenAuthor';
export { useOpenPost } from './useOpenPost';
