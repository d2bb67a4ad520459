import { appUpdater, type AppUpdater, type AvailableUpdate } from '@/platform/updates';
import { logger } from '../diagnostics';
import { HOT_UPDATER_UPDATE_STRATEGY } from './constants';

interface FindBundleUpdateOptions {
  client?: AppUpdater;
  log?: Pick<typeof logger, 'error'>;
  /** The update channel to check. By default, the app's own channel. */
  channel?: string;
}

interface FindBundleUpdateResult {
  update: AvailableUpdate | null;
  /**
   * The errors that occurred during the check. If there are any, do not use `update`, because the
   * check has failed.
   */
  errors: unknown[];
}

export async function findBundleUpdate({
  client = appUpdater,
  log = logger,
  channel,
}: FindBundleUpdateOptions = {}): Promise<FindBundleUpdateResult> {
  const errors: unknown[] = [];
  const update = await client.checkForUpdate({
    strategy: HOT_UPDATER_UPDATE_STRATEGY,
    channel,
    onError(error) {
      log.error('HotUpdater check error:', error);
      errors.push(error);
    },
  });
  return { update, errors };
}
