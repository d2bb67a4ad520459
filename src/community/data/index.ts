export { COMMUNITY_COMMENT_LIMIT } from './useCommentGeneration';
export { canGeneratePostsAutomatically } from './generationSettings';
export { useCommunity, type UseCommunityResult } from './useCommunity';
export { useCommunityAuthor } from './useCommunityAuthor';
export { useCommunityPost } from './useCommunityPost';
export { useCommunitySettings } from './useCommunitySettings';
