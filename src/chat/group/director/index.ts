export { buildGroupDirectorRequestMessages } from './buildGroupDirectorRequestMessages';
export { buildGroupDirectorContext, getMessageText } from './historyLines';
export { GroupReplyError, readDirectorReply } from './readDirectorReply';
export type { GroupContextMessage, GroupDirectorOutput } from './types';
