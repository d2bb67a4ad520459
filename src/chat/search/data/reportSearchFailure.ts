import { reportError } from '@/core/diagnostics';

/** Reports an error to diagnostics. The user sees no message, since the loaded results stay. */
export const reportSearchFailure = (error: unknown, operation: string, chatId: string): void =>
  reportError(error, { module: 'useChatSearch', operation, chatId });
