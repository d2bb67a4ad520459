export { buildGroupDirectorRequestMessages } from './buildGroupDirectorRequestMessages';
export { buildGroupDirectorContext, getMessageTextForPrompt } from './historyLines';
export { GroupReplyError, parseGroupChatReply } from './parseGroupChatReply';
export type { GroupContextMessage, GroupDirectorOutput } from './types';
