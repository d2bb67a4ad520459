import { tryParse } from '../app/json';
import { STORAGE_KEYS, SyncStorage } from '../state';

export const MAX_FAILED_LAUNCHES = 3;

/** The record of a bundle that crashed when the app started with it. */
interface HotUpdateCrashRecord {
  failures: number;
  /**
   * Whether the bundle was downloaded again after the last counted crash. If false, the next
   * reported crash is the one that was already counted, so it is ignored.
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
 * Returns the records, updated with the crashes that the update client reports. Counts at most one
 * crash for each download.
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
 * Downloads a bundle that may have crashed before. Records the new download, so that
 * `addReportedCrashes` counts the next crash of the bundle.
 */
export async function downloadCrashedBundleAgain(
  records: HotUpdateCrashRecords,
  id: string,
  download: () => Promise<boolean>,
): Promise<boolean> {
  const failures = records[id]?.failures ?? 0;
  // Store this before the download, because the app may restart with the new bundle right after it.
  storeCrashRecords({ ...records, [id]: { failures, retryPending: true } });
  let isDownloaded = false;
  try {
    isDownloaded = await download();
  } finally {
    // If the download has failed, restore the records, so that the last crash is not counted a
    // second time.
    if (!isDownloaded) storeCrashRecords(records);
  }
  return isDownloaded;
}
