export * from './actionPreviews';
export { getCallRecordLabel } from './callRecordLabel';
export {
  generateLastMessageInfo,
  getLastMessageInfo,
  type LastMessageOptions,
} from './lastMessageInfo';
export { formatNudgeSuffix } from './nudgeSuffix';
export * from './unreadCounts';
export { useUnread } from './useUnread';
