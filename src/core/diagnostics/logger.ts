import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { loggerStore, recordLog, type LogLevel } from './loggerStore';
import { withoutSecrets } from './redact';

/** Read once: the developer tools write the key and restart the app. */
const isRecording = SyncStorage.getItem(STORAGE_KEYS.LOGGER_ENABLED) === 'true';

function write(level: LogLevel, print: (...args: unknown[]) => void, given: unknown[]): void {
  const args = given.map(withoutSecrets);
  print(...args);
  if (isRecording) recordLog(level, args);
}

/** The one way to log. Never give it messages, personas, e-mail addresses or phone numbers. */
export const logger = {
  log: (...args: unknown[]): void => write('log', console.log, args),
  warning: (...args: unknown[]): void => write('warning', console.warn, args),
  error: (...args: unknown[]): void => write('error', console.error, args),
  clear: (): void => loggerStore.clear(),
};
