export * from './messageWidget';
export { syncGeneralDataToWidget, updateGeneralWidgetData } from './tokenEntry';
export { getFileName } from './avatarCache';
export { cacheContactsAvatars, processAvatar, processWidgetAvatarUri } from './widgetAvatar';
