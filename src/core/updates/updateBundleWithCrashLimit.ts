import { createTaskQueue } from '@/platform/queue';
import { appUpdater, type AppUpdater, type AvailableUpdate } from '@/platform/updates';
import {
  addReportedCrashes,
  loadCrashRecords,
  MAX_FAILED_LAUNCHES,
  retryAppUpdateAfterCrash,
  storeCrashRecords,
} from './crashRecords';

export class HotUpdateRetryLimitError extends Error {
  override name = 'HotUpdateRetryLimitError';

  constructor(bundleId: string) {
    super(`Bundle '${bundleId}' failed ${MAX_FAILED_LAUNCHES} launches; retries stopped`);
  }
}

/**
 * Downloads an update, unless its bundle has crashed too often. First counts the new crashes that
 * `client` reports.
 */
async function downloadUnlessCrashedTooOften(
  update: AvailableUpdate,
  client: AppUpdater,
): Promise<boolean> {
  const { id } = update;
  const crashedIds = client.getCrashHistory();
  const records = addReportedCrashes(loadCrashRecords(), crashedIds);
  // Store the crashes before `clearCrashHistory` below removes them from the client. Otherwise, they
  // would be lost if the app were closed in between.
  if (crashedIds.length > 0) storeCrashRecords(records);

  const record = records[id];
  if (!record) return update.download();
  if (record.failures >= MAX_FAILED_LAUNCHES) throw new HotUpdateRetryLimitError(id);
  // This crash is already counted in `records`. Clear the update client's history, which would
  // report the crash again after the next start.
  if (crashedIds.includes(id)) client.clearCrashHistory();

  return retryAppUpdateAfterCrash(records, id, () => update.download());
}

const runDownloadInQueue = createTaskQueue();

/**
 * Downloads a bundle. Rejects with `HotUpdateRetryLimitError` if the app has already crashed three
 * times when starting with it. Downloads run one at a time, because they change the same crash
 * records.
 */
export const updateBundleWithCrashLimit = (
  update: AvailableUpdate,
  client: AppUpdater = appUpdater,
): Promise<boolean> => runDownloadInQueue(() => downloadUnlessCrashedTooOften(update, client));
