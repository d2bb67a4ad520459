import type { ChatConfig } from '@/model';

/**
 * Whether the app has to wait before it requests a reply. No reply mode needs this at present, so
 * the result is always false.
 */
export const shouldWaitBeforeGenerate = (_replyMode: ChatConfig['replyMode']): boolean => false;
