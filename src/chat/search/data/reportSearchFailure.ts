import { reportError } from '@/core/diagnostics';

/** The screen shows what it has, so the user is told nothing. */
export const reportSearchFailure = (error: unknown, operation: string, chatId: string): void =>
  reportError(error, { module: 'useChatSearch', operation, chatId });
