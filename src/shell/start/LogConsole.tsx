import { STORAGE_KEYS } from '@/core/state/storageKeys';
import { SyncStorage } from '@/core/state/syncStorage';
import { lazyScreen } from '../later/later';

const LoggerOverlay = lazyScreen('devtools', 'LoggerOverlay');

/** The console for developers. Its code loads only if the logger is enabled on the test screen. */
export function LogConsole() {
  const isEnabled = SyncStorage.getItem(STORAGE_KEYS.LOGGER_ENABLED) === 'true';
  return isEnabled ? <LoggerOverlay /> : null;
}
