import { STORAGE_KEYS } from '@/core/state/storageKeys';
import { SyncStorage } from '@/core/state/syncStorage';
import { screen } from '../later/later';

const LoggerOverlay = screen('devtools', 'LoggerOverlay');

/** The console of those who have switched the log on; nobody else loads it. */
export const LogConsole = () =>
  SyncStorage.getItem(STORAGE_KEYS.LOGGER_ENABLED) === 'true' ? <LoggerOverlay /> : null;
