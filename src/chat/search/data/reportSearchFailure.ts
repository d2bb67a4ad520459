import { reportError } from '@/core/diagnostics';

/**
 * Reports an error to diagnostics. The user sees no error, because the results that are already
 * loaded stay visible.
 */
export const reportSearchFailure = (error: unknown, operation: string, chatId: string): void =>
  reportError(error, { module: 'useChatSearch', operation, chatId });
