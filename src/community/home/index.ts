export { communityPostContent } from './communityPostContent';
export { PostList } from './PostList';
export { useCommunityTracking, type CommunityTracking } from './useCommunityTracking';
export { useAuthorPressHandlers } from './useAuthorPressHandlers';
export { useOpenPost } from './useOpenPost';
export { useRefreshPosts } from './useRefreshPosts';
