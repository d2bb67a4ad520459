import { reportError } from '@/core/diagnostics';

/** Reports an error without a message to the user, who still sees the loaded results. */
export const reportSearchFailure = (error: unknown, operation: string, chatId: string): void =>
  reportError(error, { module: 'useChatSearch', operation, chatId });
