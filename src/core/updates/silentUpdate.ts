import { createTaskQueue } from '@/platform/queue';
import { appUpdater, type AppUpdater, type AvailableUpdate } from '@/platform/updates';
import { logger as appLogger } from '../diagnostics';
import { HOT_UPDATER_PRODUCTION_CHANNEL, IS_HOT_UPDATER_ENABLED } from './constants';
import { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
import { findBundleUpdate } from './findBundleUpdate';
import { restartWithUpdate } from './restartWithUpdate';
import {
  getJsBundleIdAfterUpdate,
  trackAppliedUpdate,
  trackDownloadedUpdate,
  trackFailedUpdate,
} from './updateAnalytics';
import { updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';

type SilentUpdateResult = 'skipped' | 'failed' | 'upToDate' | 'downloaded' | 'reloaded';

export interface SilentUpdateOptions {
  /** Undefined if the profile is not loaded. No update is installed in this case. */
  isBetaUser?: boolean;
  isHotUpdaterEnabled?: boolean;
  client?: AppUpdater;
  logger?: Pick<typeof appLogger, 'error'>;
}

/**
 * Whether the app installs updates automatically. Only released apps do this, and only when the
 * profile is loaded and shows that the user is not a beta user.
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

/** Downloads an update, and restarts the app if the update is forced. Never rejects. */
async function installUpdate(
  update: AvailableUpdate,
  client: AppUpdater,
  logger: Pick<typeof appLogger, 'error'>,
): Promise<SilentUpdateResult> {
  const bundleId = getJsBundleIdAfterUpdate(update.id, client);
  try {
    const isDownloaded = await updateBundleWithCrashLimit(update, client);
    if (!isDownloaded) {
      trackFailedUpdate(bundleId, 'Hot update bundle download returned false');
      return 'failed';
    }
    trackDownloadedUpdate(bundleId);
    if (!update.shouldForceUpdate) return 'downloaded';
    await restartWithUpdate(client);
    return 'reloaded';
  } catch (error) {
    logger.error('HotUpdater silent production update error:', error);
    trackFailedUpdate(bundleId, error);
    return 'failed';
  }
}

/**
 * Downloads a new bundle in the background, if there is one. The next start of the app runs the new
 * bundle. A forced update restarts the app immediately. Never rejects.
 */
export async function runSilentProductionHotUpdate({
  isBetaUser,
  isHotUpdaterEnabled = IS_HOT_UPDATER_ENABLED,
  client = appUpdater,
  logger = appLogger,
}: SilentUpdateOptions): Promise<SilentUpdateResult> {
  if (!isHotUpdaterEnabled) return 'skipped';
  const runningBundleId = client.getBundleId();
  try {
    // Report the applied update before checking whether automatic updates are on, because they may
    // have been turned off since the download.
    trackAppliedUpdate(client);
    const channel = client.getChannel();
    const isAutomatic = shouldRunSilentProductionHotUpdate({
      channel,
      isBetaUser,
      isHotUpdaterEnabled,
    });
    if (!isAutomatic) return 'skipped';

    ensureHotUpdaterInitialized({ client, log: logger });
    const { update, errors } = await findBundleUpdate({ client, log: logger });
    if (errors.length > 0) {
      // `findBundleUpdate` has already logged the errors, so only send the failure to analytics.
      trackFailedUpdate(runningBundleId, errors[0]);
      return 'failed';
    }
    return update ? await installUpdate(update, client, logger) : 'upToDate';
  } catch (error) {
    logger.error('HotUpdater silent production update error:', error);
    trackFailedUpdate(runningBundleId, error);
    return 'failed';
  }
}

let hasRun = false;
const runUpdateInQueue = createTaskQueue();

/**
 * Checks for an update once for each start of the app. If the check was skipped, for example for
 * beta users, the next call tries again.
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
