export { useCommunityAiGuard } from './useCommunityAiGuard';
