import { createQueue } from '@/platform/queue';
import { updateClient, type AvailableUpdate, type UpdateClient } from '@/platform/updates';
import {
  countCrashes,
  loadCrashRecords,
  MAX_FAILED_LAUNCHES,
  storeCrashRecords,
} from './crashRecords';

export class HotUpdateRetryLimitError extends Error {
  override name = 'HotUpdateRetryLimitError';

  constructor(bundleId: string) {
    super(`Bundle '${bundleId}' failed ${MAX_FAILED_LAUNCHES} launches; retries stopped`);
  }
}

async function download(update: AvailableUpdate, client: UpdateClient): Promise<boolean> {
  const { id } = update;
  const crashedIds = client.getCrashHistory();
  const records = countCrashes(loadCrashRecords(), crashedIds);
  if (crashedIds.length > 0) storeCrashRecords(records);

  const record = records[id];
  if (!record) return update.download();
  if (record.failures >= MAX_FAILED_LAUNCHES) throw new HotUpdateRetryLimitError(id);
  if (crashedIds.includes(id) && !client.clearCrashHistory()) {
    throw new Error('Failed to clear hot update crash history');
  }

  storeCrashRecords({ ...records, [id]: { ...record, retryPending: true } });
  let isDownloaded = false;
  try {
    isDownloaded = await update.download();
  } finally {
    if (!isDownloaded) storeCrashRecords(records);
  }
  return isDownloaded;
}

const queueDownload = createQueue();

/**
 * Downloads a bundle, unless it crashed on three starts already. One download at a time: each
 * reads and writes the same records.
 */
export const updateBundleWithCrashLimit = (
  update: AvailableUpdate,
  client: UpdateClient = updateClient,
): Promise<boolean> => queueDownload(() => download(update, client));
