export * from './actionPreviews';
export { getCallRecordLabel } from './callRecordLabel';
export {
  generateLastMessageInfo,
  getLastMessageInfo,
  type LastMessagePreviewOptions,
} from './lastMessageInfo';
export { addSpaceBeforeNudgeSuffix } from './nudgeSuffix';
export * from './unreadCounts';
export { useUnread } from './useUnread';
