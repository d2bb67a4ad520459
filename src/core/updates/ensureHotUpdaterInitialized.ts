import { updateClient, type UpdateClient } from '@/platform/updates';
import { logger } from '../diagnostics';
import { HOT_UPDATER_BASE_URL } from './constants';

const started = new WeakSet<UpdateClient>();

interface Options {
  client?: UpdateClient;
  log?: Pick<typeof logger, 'error'>;
}

/** Starts an update client once. */
export function ensureHotUpdaterInitialized({ client = updateClient, log = logger }: Options = {}) {
  if (started.has(client)) return;
  started.add(client);
  client.start({
    baseUrl: HOT_UPDATER_BASE_URL,
    requestHeaders: {},
    onError: (error) => log.error('HotUpdater init error:', error),
  });
}
