import { appUpdater, type AppUpdater } from '@/platform/updates';
import { logger } from '../diagnostics';
import { HOT_UPDATER_BASE_URL } from './constants';

const initializedAppUpdaters = new WeakSet<AppUpdater>();

interface InitializeOptions {
  client?: AppUpdater;
  log?: Pick<typeof logger, 'error'>;
}

/**
 * Starts the update client, which downloads new versions of the app's code. Further calls do
 * nothing.
 */
export function ensureHotUpdaterInitialized({
  client = appUpdater,
  log = logger,
}: InitializeOptions = {}) {
  if (initializedAppUpdaters.has(client)) return;
  initializedAppUpdaters.add(client);
  client.start({
    baseUrl: HOT_UPDATER_BASE_URL,
    onError: (error) => log.error('HotUpdater init error:', error),
  });
}
