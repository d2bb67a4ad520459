export * from './actionPreviews';
export { getCallRecordLabel } from './callRecordLabel';
export {
  generateLastMessageInfo,
  getLastMessageInfo,
  type LastMessageOptions,
} from './lastMessageInfo';
export { formatTapSuffix } from './tapSuffix';
export * from './unreadCounts';
export { useUnread } from './useUnread';
