export { CommunityAiInfoModal } from './CommunityAiInfoModal';
export { CommunityAiUsageNoticeModal } from './CommunityAiUsageNoticeModal';
export { CommunityDeleteSheet } from './CommunityDeleteSheet';
export { CommunityWelcomeModal } from './CommunityWelcomeModal';
