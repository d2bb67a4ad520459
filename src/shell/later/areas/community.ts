export { CommunityPostDetailScreen } from '@/community/detail/CommunityPostDetailScreen';
export { CommunityHomeScreen } from '@/community/home/CommunityHomeScreen';
export { CommunitySettingsScreen } from '@/community/settings/CommunitySettingsScreen';
export { CommunityAuthorScreen } from '@/community/people/CommunityAuthorScreen';
export { CommunityProfileScreen } from '@/community/people/CommunityProfileScreen';
export { CommunityCreateScreen } from '@/community/create/CommunityCreateScreen';
