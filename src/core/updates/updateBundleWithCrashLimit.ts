import { createTaskQueue } from '@/platform/queue';
import { appUpdater, type AppUpdater, type AvailableUpdate } from '@/platform/updates';
import { tryParse } from '../app/json';
import { STORAGE_KEYS, SyncStorage } from '../state';

/** A bundle that has crashed this many times is not downloaded again. */
const MAX_FAILED_LAUNCHES = 3;

/** The record of a bundle that crashed when the app started with it. */
interface HotUpdateCrashRecord {
  /** How many crashes were counted. */
  failures: number;
  /**
   * Whether to count the next crash of this bundle. After a counted crash, false until the bundle
   * is downloaded again, because the updater can report the same crash twice.
   */
  retryPending: boolean;
}

/** The keys are the ids of the bundles. */
export type HotUpdateCrashRecords = Record<string, HotUpdateCrashRecord>;

export class HotUpdateRetryLimitError extends Error {
  override name = 'HotUpdateRetryLimitError';

  constructor(bundleId: string) {
    super(`Bundle '${bundleId}' failed ${MAX_FAILED_LAUNCHES} launches; retries stopped`);
  }
}

function isCrashRecord(value: unknown): value is HotUpdateCrashRecord {
  if (typeof value !== 'object' || value === null) return false;
  const { failures, retryPending } = value as Partial<HotUpdateCrashRecord>;
  const isValidCount = Number.isInteger(failures) && Number(failures) >= 1;
  return isValidCount && typeof retryPending === 'boolean';
}

/**
 * Reads the stored records. Throws if they are corrupt, so that the app downloads nothing.
 * Otherwise, it could install a crashing bundle repeatedly.
 */
function loadCrashRecords(): HotUpdateCrashRecords {
  const text = SyncStorage.getItem(STORAGE_KEYS.HOT_UPDATE_CRASH_RECORDS);
  const records = text === null ? {} : tryParse(text);
  const isValid =
    typeof records === 'object' &&
    records !== null &&
    !Array.isArray(records) &&
    Object.values(records).every(isCrashRecord);
  if (!isValid) throw new Error('Invalid hot update crash records');
  return records as HotUpdateCrashRecords;
}

const storeCrashRecords = (records: HotUpdateCrashRecords): void =>
  SyncStorage.setItem(STORAGE_KEYS.HOT_UPDATE_CRASH_RECORDS, JSON.stringify(records));

/**
 * Counts the crashes in the history of `client`, clears this history, and returns all stored
 * records. If the app is closed before the history is cleared, the next call does not count the
 * same crashes again.
 */
function recordReportedCrashes(client: AppUpdater): HotUpdateCrashRecords {
  const records = loadCrashRecords();
  const crashedIds = new Set(client.getCrashHistory());
  if (crashedIds.size === 0) return records;
  for (const id of crashedIds) {
    const { failures, retryPending } = records[id] ?? { failures: 0, retryPending: true };
    if (retryPending) records[id] = { failures: failures + 1, retryPending: false };
  }
  storeCrashRecords(records);
  client.clearCrashHistory();
  return records;
}

async function downloadUnlessCrashedTooOften(
  update: AvailableUpdate,
  client: AppUpdater,
): Promise<boolean> {
  const { id } = update;
  const records = recordReportedCrashes(client);
  const record = records[id];
  if (!record) return update.download();
  if (record.failures >= MAX_FAILED_LAUNCHES) throw new HotUpdateRetryLimitError(id);

  // Store `retryPending` now, because the app may restart directly after the download. An
  // interrupted download does no harm, because an incomplete bundle never runs.
  storeCrashRecords({ ...records, [id]: { ...record, retryPending: true } });
  let isDownloaded = false;
  try {
    isDownloaded = await update.download();
  } finally {
    if (!isDownloaded) storeCrashRecords(records);
  }
  return isDownloaded;
}

const runDownloadInQueue = createTaskQueue();

/**
 * Resolves to true if the bundle will run after the next start of the app. Rejects with
 * `HotUpdateRetryLimitError` if the bundle has crashed too often. The queue prevents concurrent
 * changes to the crash records.
 */
export const updateBundleWithCrashLimit = (
  update: AvailableUpdate,
  client: AppUpdater = appUpdater,
): Promise<boolean> => runDownloadInQueue(() => downloadUnlessCrashedTooOften(update, client));
