import type { ChatConfig } from '@/model';

/** Whether a message waits before the role answers it. None does, in any reply mode. */
export const shouldWaitBeforeGenerate = (_replyMode: ChatConfig['replyMode']): boolean => false;
