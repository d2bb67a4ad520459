export { communityPostContent } from './communityPostContent';
export { PostList } from './PostList';
export { isWorthTelling, reportNewPosts, reportRefreshFailure } from './refreshReports';
export { useCommunityTracking, type CommunityTracking } from './useCommunityTracking';
export { useOpenAuthor } from './useOpenAuthor';
export { useOpenPost } from './useOpenPost';
