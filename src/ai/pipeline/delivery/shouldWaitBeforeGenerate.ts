import type { ChatConfig } from '@/model';

/** Whether the app has to wait before it requests a reply. Currently false for all reply modes. */
export const shouldWaitBeforeGenerate = (_replyMode: ChatConfig['replyMode']): boolean => false;
