export { communityPostContent } from './communityPostContent';
export { PostList } from './PostList';
export { showCommunityRefreshFailure } from './refreshFailure';
export { useCommunityTracking, type CommunityTracking } from './useCommunityTracking';
export { useAuthorPressHandlers } from './useAuthorPressHandlers';
export { useOpenPost } from './useOpenPost';
export { useNewPostsAnalytics } from './useNewPostsAnalytics';
