export { buildGroupDirectorRequestMessages } from './buildGroupDirectorRequestMessages';
export {
  buildGroupDirectorContext,
  formatGroupQuotedPrefix,
  formatGroupStickerUserText,
  formatGroupTapUserText,
} from './historyLines';
export { GroupReplyError, readDirectorReply } from './readDirectorReply';
export type { GroupContextMessage, GroupDirectorOutput } from './types';
