export * from './announcementItems';
export * from './assistantEntry';
export { defaultAssistant } from './defaultAssistant';
export * from './links';
export * from './unreadAnnouncements';
export * from './splitAnnouncementContent';
export { useAnnouncements, useOfficialAnnouncementUnread } from './useAnnouncements';
export { decodeXmlEntities } from './xmlEntities';
