import { createQueue } from '@/platform/queue';
import {
  NIL_BUNDLE_ID,
  updateClient,
  type AvailableUpdate,
  type UpdateClient,
} from '@/platform/updates';
import { sensorTrack } from '../analytics';
import { logger as appLogger } from '../diagnostics';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { HOT_UPDATER_PRODUCTION_CHANNEL, IS_HOT_UPDATER_ENABLED } from './constants';
import { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
import { findUpdate } from './findUpdate';
import { restartWithUpdate } from './restartWithUpdate';
import { updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';

type SilentUpdateResult = 'skipped' | 'failed' | 'upToDate' | 'downloaded' | 'reloaded';

type Logger = Pick<typeof appLogger, 'error'>;

export interface SilentUpdateOptions {
  /** Undefined if the profile is not loaded. No update is installed in this case. */
  isBetaUser?: boolean;
  // Tests set the following options. The app uses the defaults.
  isHotUpdaterEnabled?: boolean;
  client?: UpdateClient;
  logger?: Logger;
}

/**
 * The storage key for the id of the last downloaded bundle. The id is stored until the app has run
 * that bundle once.
 */
const PENDING_BUNDLE_KEY = STORAGE_KEYS.HOT_UPDATE_PENDING_BUNDLE_ID;

/**
 * Whether the app installs updates automatically. True only for released apps, and only if the user
 * is not a beta user. False if the profile is not loaded, because `isBetaUser` is then undefined.
 */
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
 * Returns the id of the bundle that runs after an update. An update without an id is a rollback to
 * the built-in bundle.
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

const trackFailure = (bundleId: string, error: unknown) =>
  track('hot_update_failed', bundleId, getErrorMessage(error));

function logAndTrackFailure(bundleId: string, error: unknown, logger: Logger): void {
  logger.error('HotUpdater silent production update error:', error);
  trackFailure(bundleId, error);
}

/** Downloads an update, and restarts the app if the update is forced. Never rejects. */
async function installUpdate(
  update: AvailableUpdate,
  client: UpdateClient,
  logger: Logger,
): Promise<SilentUpdateResult> {
  const bundleId = getBundleIdAfterUpdate(update.id, client);
  try {
    const isDownloaded = await updateBundleWithCrashLimit(update, client);
    if (!isDownloaded) {
      trackFailure(bundleId, 'Hot update bundle download returned false');
      return 'failed';
    }
    SyncStorage.setItem(PENDING_BUNDLE_KEY, bundleId);
    track('hot_update_downloaded', bundleId);
    if (!update.shouldForceUpdate) return 'downloaded';
    await restartWithUpdate(client);
    return 'reloaded';
  } catch (error) {
    logAndTrackFailure(bundleId, error, logger);
    return 'failed';
  }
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
  if (!isHotUpdaterEnabled) return 'skipped';
  const runningBundleId = client.getBundleId();
  try {
    // Track an applied update even if automatic updates are turned off now, because the running
    // bundle may have been downloaded before that.
    trackAppliedUpdate(client);
    const channel = client.getChannel();
    const isAutomatic = shouldRunSilentProductionHotUpdate({
      channel,
      isBetaUser,
      isHotUpdaterEnabled,
    });
    if (!isAutomatic) return 'skipped';

    ensureHotUpdaterInitialized({ client, log: logger });
    const { update, errors } = await findUpdate({ client, log: logger });
    if (errors.length > 0) {
      // `findUpdate` has already logged the errors, so only send the failure to analytics.
      trackFailure(runningBundleId, errors[0]);
      return 'failed';
    }
    return update ? await installUpdate(update, client, logger) : 'upToDate';
  } catch (error) {
    logAndTrackFailure(runningBundleId, error, logger);
    return 'failed';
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
