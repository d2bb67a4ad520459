import type { ChatConfig } from '@/model';

/** Whether the app has to wait before it requests a reply. No reply mode requires that. */
export const shouldWaitBeforeGenerate = (_replyMode: ChatConfig['replyMode']): boolean => false;
