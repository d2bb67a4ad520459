export { COMMUNITY_COMMENT_LIMIT } from './limits';
export { useCommunity, type RefreshSource } from './useCommunity';
export { useCommunityAuthor } from './useCommunityAuthor';
export { useCommunityPost } from './useCommunityPost';
export { useCommunitySettings } from './useCommunitySettings';
