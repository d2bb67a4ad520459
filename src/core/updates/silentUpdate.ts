import { createQueue } from '@/platform/queue';
import { NIL_BUNDLE_ID, updateClient, type UpdateClient } from '@/platform/updates';
import { sensorTrack } from '../analytics';
import { logger as appLogger } from '../diagnostics';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { HOT_UPDATER_PRODUCTION_CHANNEL, IS_HOT_UPDATER_ENABLED } from './constants';
import { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
import { findUpdate } from './findUpdate';
import { restartWithUpdate } from './restartWithUpdate';
import { updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';

type SilentUpdateResult = 'skipped' | 'failed' | 'upToDate' | 'downloaded' | 'reloaded';

export interface SilentUpdateOptions {
  isBetaUser?: boolean;
  isHotUpdaterEnabled?: boolean;
  client?: UpdateClient;
  logger?: Pick<typeof appLogger, 'error'>;
}

/**
 * The storage key for the id of the last downloaded bundle. The id is stored until the app has run
 * that bundle once.
 */
const PENDING_BUNDLE_KEY = STORAGE_KEYS.HOT_UPDATE_PENDING_BUNDLE_ID;

/** Whether updates are installed automatically: only in released apps, and not for beta users. */
export const shouldRunSilentProductionHotUpdate = ({
  channel,
  isBetaUser,
  isHotUpdaterEnabled = IS_HOT_UPDATER_ENABLED,
}: {
  channel: string;
  isBetaUser?: boolean;
  isHotUpdaterEnabled?: boolean;
}): boolean =>
  isHotUpdaterEnabled && channel === HOT_UPDATER_PRODUCTION_CHANNEL && isBetaUser === false;

/**
 * Returns the id of the bundle that runs after an update. A rollback to the built-in bundle has no
 * id of its own.
 */
const getBundleIdAfterUpdate = (updateId: string, client: UpdateClient): string =>
  updateId && updateId !== NIL_BUNDLE_ID ? updateId : client.getMinBundleId();

const getErrorMessage = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error)) || 'Unknown hot update error';

const track = (event: string, id: string, content?: string) =>
  sensorTrack.track(event, { content_info: { id, content } });

/** Sends an analytics event when the app runs a downloaded bundle for the first time. */
function trackAppliedUpdate(client: UpdateClient): void {
  const pendingId = SyncStorage.getItem(PENDING_BUNDLE_KEY);
  if (!pendingId) return;
  const id = getBundleIdAfterUpdate(pendingId, client);
  if (client.getBundleId() !== id) return;
  track('hot_update_applied', id);
  SyncStorage.removeItem(PENDING_BUNDLE_KEY);
}

/**
 * Downloads a new bundle if there is one, without showing anything to the user. The next start runs
 * it, unless the update is forced: then the app restarts immediately. Never rejects.
 */
export async function runSilentProductionHotUpdate({
  isBetaUser,
  isHotUpdaterEnabled = IS_HOT_UPDATER_ENABLED,
  client = updateClient,
  logger = appLogger,
}: SilentUpdateOptions): Promise<SilentUpdateResult> {
  let id = client.getBundleId();
  const fail = (error: unknown): SilentUpdateResult => {
    track('hot_update_failed', id, getErrorMessage(error));
    return 'failed';
  };
  if (!isHotUpdaterEnabled) return 'skipped';
  try {
    trackAppliedUpdate(client);
    const channel = client.getChannel();
    if (!shouldRunSilentProductionHotUpdate({ channel, isBetaUser, isHotUpdaterEnabled })) {
      return 'skipped';
    }

    ensureHotUpdaterInitialized({ client, log: logger });
    const { update, errors } = await findUpdate({ client, log: logger });
    if (errors.length > 0) return fail(errors[0]);
    if (!update) return 'upToDate';

    id = getBundleIdAfterUpdate(update.id, client);
    const isDownloaded = await updateBundleWithCrashLimit(update, client);
    if (!isDownloaded) return fail('Hot update bundle download returned false');
    SyncStorage.setItem(PENDING_BUNDLE_KEY, id);
    track('hot_update_downloaded', id);
    if (!update.shouldForceUpdate) return 'downloaded';
    await restartWithUpdate(client);
    return 'reloaded';
  } catch (error) {
    logger.error('HotUpdater silent production update error:', error);
    return fail(error);
  }
}

let hasRun = false;
const runUpdateInQueue = createQueue();

/**
 * Checks for an update once for each start of the app. A check that was skipped, for example for
 * beta users, does not count.
 */
export const runSilentProductionHotUpdateOnce = (
  options: SilentUpdateOptions,
): Promise<SilentUpdateResult> =>
  runUpdateInQueue(async () => {
    if (hasRun) return 'skipped';
    const result = await runSilentProductionHotUpdate(options);
    hasRun = result !== 'skipped';
    return result;
  });
