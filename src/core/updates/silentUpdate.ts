import { createTaskQueue } from '@/platform/queue';
import { appUpdater, type AppUpdater } from '@/platform/updates';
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

/*
 * A hot update replaces the app's JavaScript bundle without a release in the app stores. It is
 * silent if the app installs it without asking the user.
 */

/** "skipped" means that the app did not look for an update. */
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
}: Pick<SilentUpdateOptions, 'isBetaUser' | 'isHotUpdaterEnabled'> & {
  channel: string;
}): boolean =>
  isHotUpdaterEnabled && channel === HOT_UPDATER_PRODUCTION_CHANNEL && isBetaUser === false;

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
  // The bundle to name in analytics events about failures: the running bundle, or the new one once
  // an update is found.
  let bundleId = client.getBundleId();
  try {
    // Report an applied update even if this user gets no further updates.
    if (isHotUpdaterEnabled) trackAppliedUpdate(client);
    const channel = client.getChannel();
    if (!shouldRunSilentProductionHotUpdate({ channel, isBetaUser, isHotUpdaterEnabled })) {
      return 'skipped';
    }

    ensureHotUpdaterInitialized({ client, log: logger });
    const { update, errors } = await findBundleUpdate({ client, log: logger });
    if (errors.length > 0) {
      // `findBundleUpdate` has already logged the errors, so only send the failure to analytics.
      trackFailedUpdate(bundleId, errors[0]);
      return 'failed';
    }
    if (!update) return 'upToDate';

    bundleId = getJsBundleIdAfterUpdate(update.id, client);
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

let hasRun = false;
const runUpdateInQueue = createTaskQueue();

/**
 * Calls `runSilentProductionHotUpdate` once per app launch, even if the update fails. If the update
 * was skipped, for example because the profile was not loaded, the next call tries again.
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
