import { STORAGE_KEYS } from '@/core/state/storageKeys';
import { SyncStorage } from '@/core/state/syncStorage';
import { createLazyScreen } from '../later/lazyComponents';

const LoggerOverlay = createLazyScreen('devtools', 'LoggerOverlay');

/**
 * The log console for developers. Its code is loaded only if the logger is turned on, which is
 * possible on the test screen.
 */
export function LogConsole() {
  const isEnabled = SyncStorage.getItem(STORAGE_KEYS.LOGGER_ENABLED) === 'true';
  return isEnabled ? <LoggerOverlay /> : null;
}
