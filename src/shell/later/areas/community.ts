export { CommunityPostDetailScreen } from '@/community/detail/CommunityPostDetailScreen';
export { CommunityHomeScreen } from '@/community/home/CommunityHomeScreen';
export { CommunitySettingsScreen } from '@/community/settings/CommunitySettingsScreen';
export { CommunityAuthorScreen } from '@/community/profiles/CommunityAuthorScreen';
export { CommunityProfileScreen } from '@/community/profiles/CommunityProfileScreen';
export { CommunityCreateScreen } from '@/community/create/CommunityCreateScreen';
