import { updateClient, type UpdateClient } from '@/platform/updates';
import { logger } from '../diagnostics';
import { HOT_UPDATER_BASE_URL } from './constants';

const startedClients = new WeakSet<UpdateClient>();

interface InitializeOptions {
  client?: UpdateClient;
  log?: Pick<typeof logger, 'error'>;
}

/**
 * Starts the update client, which downloads new versions of the app's code. Further calls do
 * nothing.
 */
export function ensureHotUpdaterInitialized({
  client = updateClient,
  log = logger,
}: InitializeOptions = {}) {
  if (startedClients.has(client)) return;
  startedClients.add(client);
  client.start({
    baseUrl: HOT_UPDATER_BASE_URL,
    requestHeaders: {},
    onError: (error) => log.error('HotUpdater init error:', error),
  });
}
