export * from './messageWidget';
export { syncGeneralDataToWidget, updateGeneralWidgetData } from './tokenEntry';
export {
  cacheContactsAvatars,
  getFileName,
  processAvatar,
  processWidgetAvatarUri,
} from './widgetAvatar';
