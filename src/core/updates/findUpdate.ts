import { updateClient, type AvailableUpdate, type UpdateClient } from '@/platform/updates';
import { logger } from '../diagnostics';
import { HOT_UPDATER_UPDATE_STRATEGY } from './constants';

interface Options {
  client?: UpdateClient;
  log?: Pick<typeof logger, 'error'>;
  /** Another channel than the app follows. */
  channel?: string;
}

interface Answer {
  update: AvailableUpdate | null;
  /** With any of them the check has failed, whatever else came. */
  errors: unknown[];
}

/** Asks the server for a newer bundle. */
export async function findUpdate({
  client = updateClient,
  log = logger,
  channel,
}: Options = {}): Promise<Answer> {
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
