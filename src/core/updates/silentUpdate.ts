import { createQueue } from '@/platform/queue';
import { NIL_BUNDLE_ID, updateClient, type UpdateClient } from '@/platform/updates';
import { sensorTrack } from '../analytics';
import { logger as appLogger } from '../diagnostics';
import { STORAGE_KEYS, SyncStorage } from '../state';
import { HOT_UPDATER_PRODUCTION_CHANNEL, IS_HOT_UPDATER_ENABLED } from './constants';
import { ensureHotUpdaterInitialized } from './ensureHotUpdaterInitialized';
import { findUpdate } from './findUpdate';
import { restartIntoUpdate } from './restartIntoUpdate';
import { updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';

type SilentUpdateResult = 'skipped' | 'failed' | 'upToDate' | 'downloaded' | 'reloaded';

export interface SilentUpdateOptions {
  isBetaUser?: boolean;
  isHotUpdaterEnabled?: boolean;
  client?: UpdateClient;
  logger?: Pick<typeof appLogger, 'error'>;
}

const PENDING_KEY = STORAGE_KEYS.HOT_UPDATE_PENDING_BUNDLE_ID;

/** Updates come by themselves to ordinary users of the released app only. */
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

/** Going back to the bundle that is built into the app has no id of its own. */
const getObservableId = (id: string, client: UpdateClient): string =>
  id && id !== NIL_BUNDLE_ID ? id : client.getMinBundleId();

const getFailureText = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error)) || 'Unknown hot update error';

const track = (event: string, id: string, content?: string) =>
  sensorTrack.track(event, { content_info: { id, content } });

function reportAppliedUpdate(client: UpdateClient): void {
  const pending = SyncStorage.getItem(PENDING_KEY);
  if (!pending) return;
  const id = getObservableId(pending, client);
  if (client.getBundleId() !== id) return;
  track('hot_update_applied', id);
  SyncStorage.removeItem(PENDING_KEY);
}

/** Looks for a new bundle and downloads it; the user sees nothing of it. */
export async function runSilentProductionHotUpdate({
  isBetaUser,
  isHotUpdaterEnabled = IS_HOT_UPDATER_ENABLED,
  client = updateClient,
  logger = appLogger,
}: SilentUpdateOptions): Promise<SilentUpdateResult> {
  let id = client.getBundleId();
  const fail = (error: unknown): SilentUpdateResult => {
    track('hot_update_failed', id, getFailureText(error));
    return 'failed';
  };
  if (!isHotUpdaterEnabled) return 'skipped';
  try {
    reportAppliedUpdate(client);
    const channel = client.getChannel();
    if (!shouldRunSilentProductionHotUpdate({ channel, isBetaUser, isHotUpdaterEnabled })) {
      return 'skipped';
    }

    ensureHotUpdaterInitialized({ client, log: logger });
    const { update, errors } = await findUpdate({ client, log: logger });
    if (errors.length > 0) return fail(errors[0]);
    if (!update) return 'upToDate';

    id = getObservableId(update.id, client);
    if (!(await updateBundleWithCrashLimit(update, client))) {
      return fail('Hot update bundle download returned false');
    }
    SyncStorage.setItem(PENDING_KEY, id);
    track('hot_update_downloaded', id);
    if (!update.shouldForceUpdate) return 'downloaded';
    await restartIntoUpdate(client);
    return 'reloaded';
  } catch (error) {
    logger.error('HotUpdater silent production update error:', error);
    return fail(error);
  }
}

let hasRun = false;
const queueRun = createQueue();

/** The same once in a process; a run that was skipped does not count. */
export const runSilentProductionHotUpdateOnce = (
  options: SilentUpdateOptions,
): Promise<SilentUpdateResult> =>
  queueRun(async () => {
    if (hasRun) return 'skipped';
    const result = await runSilentProductionHotUpdate(options);
    hasRun = result !== 'skipped';
    return result;
  });
