import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { addLogEntry, loggerStore, type LogLevel } from './loggerStore';
import { redactSecrets } from './redact';

/**
 * Whether the log console was enabled when the app started. A change takes effect only after a
 * restart, so the developer tools restart the app.
 */
const isLogConsoleEnabled = SyncStorage.getItem(STORAGE_KEYS.LOGGER_ENABLED) === 'true';

function log(level: LogLevel, print: (...args: unknown[]) => void, rawArgs: unknown[]): void {
  const args = rawArgs.map(redactSecrets);
  print(...args);
  if (isLogConsoleEnabled) addLogEntry(level, args);
}

/**
 * Writes to the console, without tokens and passwords. Never log messages, personas, e-mail
 * addresses or phone numbers, because the logger does not remove them.
 */
export const logger = {
  log: (...args: unknown[]): void => log('log', console.log, args),
  warning: (...args: unknown[]): void => log('warning', console.warn, args),
  error: (...args: unknown[]): void => log('error', console.error, args),
  clear: (): void => loggerStore.clear(),
};
