import { crashReporting } from '@/platform/crash-reporting';
import { logger } from './logger';
import { redactSecrets } from './redact';

/**
 * Details for the report of an error. `module` and `operation` become tags, so that reports can be
 * searched by them.
 */
export interface ErrorContext {
  module?: string;
  operation?: string;
  [detail: string]: unknown;
}

/** Logs an error that was caught, and sends it to crash reporting. */
export function reportError(error: unknown, context: ErrorContext = {}): void {
  const { module, operation } = context;
  logger.error(`[${module || 'App'}] ${operation || 'Error'}:`, error);
  const tags: Record<string, string> = {};
  if (module) tags.module = module;
  if (operation) tags.operation = operation;
  crashReporting.capture(redactSecrets(error), { tags, extra: context });
}
