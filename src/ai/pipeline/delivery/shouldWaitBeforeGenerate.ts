import type { ChatConfig } from '@/model';

/** Whether the reply has to wait after a message of the user. Always false, in every reply mode. */
export const shouldWaitBeforeGenerate = (_replyMode: ChatConfig['replyMode']): boolean => false;
