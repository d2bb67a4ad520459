export { CommunityEmptyState } from './CommunityEmptyState';
export { CommunityGenerationState } from './CommunityGenerationState';
export { CommunityHeader, type CommunityHeaderProps } from './CommunityHeader';
export * from './communityIcons';
export { CommunitySkeleton } from './CommunitySkeleton';
export { PostsPlaceholder } from './PostsPlaceholder';
export { showContentGeneratingToast } from './showContentGeneratingToast';
export { useCommunityHeaderHeight } from './useCommunityHeaderHeight';
export { useNavigateOnce } from './useNavigateOnce';
