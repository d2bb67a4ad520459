export { showChatInWidget } from './showChatInWidget';
export * from './specificWidget';
export * from './widgetMessage';
export { syncGeneralDataToWidget, updateGeneralWidgetData } from './tokenEntry';
export { getFileName } from './cachedAvatarFiles';
export { cacheContactsAvatars, copyAvatarForWidget } from './widgetAvatar';
// Export these functions under their names in the documented interface.
export {
  copyAvatarForWidget as processWidgetAvatarUri,
  findAvatarUri as processAvatar,
} from './widgetAvatar';
