import { updateClient, type AvailableUpdate, type UpdateClient } from '@/platform/updates';
import { logger } from '../diagnostics';
import { HOT_UPDATER_UPDATE_STRATEGY } from './constants';

interface FindUpdateOptions {
  client?: UpdateClient;
  log?: Pick<typeof logger, 'error'>;
  /** The update channel to check. By default, the app's own channel. */
  channel?: string;
}

interface FindUpdateResult {
  update: AvailableUpdate | null;
  /** If this is not empty, the check has failed, even if there is an update. */
  errors: unknown[];
}

export async function findUpdate({
  client = updateClient,
  log = logger,
  channel,
}: FindUpdateOptions = {}): Promise<FindUpdateResult> {
  const errors: unknown[] = [];
  const update = await client.checkForUpdate({
    strategy: HOT_UPDATER_UPDATE_STRATEGY,
    requestHeaders: {},
    channel,
    onError(error) {
      log.error('HotUpdater check error:', error);
      errors.push(error);
    },
  });
  return { update, errors };
}
