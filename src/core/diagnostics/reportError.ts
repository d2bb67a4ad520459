import { crashReporting } from '@/platform/crash-reporting';
import { logger } from './logger';

/** What a report tells beside the error. Module and operation become its tags. */
export interface ErrorContext {
  module?: string;
  operation?: string;
  [detail: string]: unknown;
}

/** Logs a caught failure and sends it to crash reporting; the caller goes on as without it. */
export function reportError(error: unknown, context: ErrorContext = {}): void {
  const { module, operation } = context;
  logger.error(`[${module || 'App'}] ${operation || 'Error'}:`, error);
  crashReporting.capture(error, {
    tags: { ...(module && { module }), ...(operation && { operation }) },
    extra: context,
  });
}
