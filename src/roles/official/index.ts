export * from './announcementItems';
export * from './assistantEntry';
export { defaultAssistant } from './defaultAssistant';
export * from './links';
export * from './readMarker';
export * from './splitAnnouncementContent';
export { useAnnouncements, useOfficialAnnouncementUnread } from './useAnnouncements';
export { decodeXmlEntities } from './xmlEntities';
