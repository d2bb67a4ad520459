import { tryParse } from '../app/json';
import { STORAGE_KEYS, SyncStorage } from '../state';

/**
 * A bundle that has crashed this many times is not downloaded again. Do not lower this value:
 * stored records with a higher number would become invalid, and the app would never update itself
 * again.
 */
export const MAX_FAILED_LAUNCHES = 3;

/** The record of a bundle that crashed when the app started with it. */
interface HotUpdateCrashRecord {
  /** How many crashes were counted. */
  failures: number;
  /**
   * Whether the bundle was downloaded again after its last crash. If not, the next crash report is
   * about the same crash, and is not counted.
   */
  retryPending: boolean;
}

export type HotUpdateCrashRecords = Record<string, HotUpdateCrashRecord>;

function isCrashRecord(value: unknown): value is HotUpdateCrashRecord {
  if (typeof value !== 'object' || value === null) return false;
  const { failures, retryPending } = value as Partial<HotUpdateCrashRecord>;
  const isValidCount =
    typeof failures === 'number' &&
    Number.isInteger(failures) &&
    failures >= 1 &&
    failures <= MAX_FAILED_LAUNCHES;
  return isValidCount && typeof retryPending === 'boolean';
}

/**
 * Reads the records of bundles that crashed. Throws if the records are corrupt, so that the app
 * downloads nothing. Otherwise, it could install a crashing bundle repeatedly.
 */
export function loadCrashRecords(): HotUpdateCrashRecords {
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

export const storeCrashRecords = (records: HotUpdateCrashRecords): void =>
  SyncStorage.setItem(STORAGE_KEYS.HOT_UPDATE_CRASH_RECORDS, JSON.stringify(records));

/**
 * Returns the records with the newly reported crashes. The update client may report the same crash
 * again, so a bundle's next crash counts only after the bundle was downloaded again.
 */
export function addReportedCrashes(
  records: HotUpdateCrashRecords,
  crashedIds: string[],
): HotUpdateCrashRecords {
  const counted = { ...records };
  for (const id of new Set(crashedIds)) {
    const record = counted[id];
    const isAlreadyCounted = record !== undefined && !record.retryPending;
    if (isAlreadyCounted) continue;
    const failures = Math.min((record?.failures ?? 0) + 1, MAX_FAILED_LAUNCHES);
    counted[id] = { failures, retryPending: false };
  }
  return counted;
}

/**
 * Downloads a crashed bundle again, to give it another try. Marks the retry in the records, so that
 * another crash is counted as a new one.
 */
export async function retryAppUpdateAfterCrash(
  records: HotUpdateCrashRecords,
  id: string,
  download: () => Promise<boolean>,
): Promise<boolean> {
  // Only crashed updates are retried, and each crashed update has a record.
  const record = records[id]!;
  // Mark the retry as pending before the download, because the app may restart immediately after
  // the download.
  storeCrashRecords({ ...records, [id]: { ...record, retryPending: true } });
  let isDownloaded = false;
  try {
    isDownloaded = await download();
  } finally {
    // If the download has failed, restore the records. Otherwise, the next report of the same crash
    // would count as another crash.
    if (!isDownloaded) storeCrashRecords(records);
  }
  return isDownloaded;
}
