export * from './messageWidget';
export * from './widgetMessage';
export { syncGeneralDataToWidget, updateGeneralWidgetData } from './tokenEntry';
export { getFileName } from './cachedAvatarFiles';
export { cacheContactsAvatars, processAvatar, processWidgetAvatarUri } from './widgetAvatar';
