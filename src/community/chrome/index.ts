export { CommunityEmptyState } from './CommunityEmptyState';
export { CommunityGenerationState } from './CommunityGenerationState';
export { CommunityHeader, type CommunityHeaderProps } from './CommunityHeader';
export * from './communityIcons';
export { CommunitySkeleton } from './CommunitySkeleton';
export { PostsStandIn } from './PostsStandIn';
export { tellGenerating } from './tellGenerating';
export { useCommunityHeaderHeight } from './useCommunityHeaderHeight';
export { usePressOncePerVisit } from './usePressOncePerVisit';
