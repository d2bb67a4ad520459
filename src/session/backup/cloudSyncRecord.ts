import { apiClient } from '@/core/api';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';

/**
 * Describes the moments (the user's posts) that this device and the cloud had in common after the
 * last sync.
 */
interface CloudSyncRecord {
  hash: string;
  /** When the moments were uploaded, in milliseconds. */
  time: number;
  /**
   * The shortened ids of the moments, comments and likes. Missing in records that early app
   * versions stored.
   */
  ids?: string[];
}

/** Returns a storage key for data that stays on the device after the account has signed out. */
export const toAccountStorageKey = (prefix: string, userId: string): string =>
  `${prefix}${apiClient.getEnv()}:${encodeURIComponent(userId)}`;

const toStorageKey = (userId: string): string => toAccountStorageKey('moments_in_cloud:', userId);

/**
 * Hashes the moments, to detect later whether they have changed. Storing a second copy of a long
 * list instead could exceed the storage quota.
 */
function hash(text: string): string {
  let first = 5381;
  let second = 0;
  for (let i = 0; i < text.length; i += 1) {
    const code = text.charCodeAt(i);
    first = Math.imul(first, 33) ^ code;
    second = (Math.imul(second, 31) + code) | 0;
  }
  return `${text.length}:${first}:${second}`;
}

/**
 * Shortens an id to 13 characters, which are unique enough. This saves storage, because there can
 * be thousands of ids.
 */
const shortenId = (id: string): string => id.slice(0, 13);

/**
 * Returns an id for the like of a moment. The id begins with the last characters of the user's id,
 * because `shortenId` keeps only 13 characters, and these must identify both the user and the
 * moment.
 */
export const toLikeId = (momentId: string, userId: string): string =>
  `${userId.slice(-6)}-${momentId}`;

function listMomentItemIds(moments: string): string[] {
  const list = tryParse(moments) as MomentItem[] | undefined;
  if (!Array.isArray(list)) return [];
  return list.flatMap(({ id, comments = [], likes = [] }) => [
    id,
    ...comments.map((comment) => comment.id),
    ...likes.map((userId) => toLikeId(id, userId)),
  ]);
}

/** Records that the device and the cloud have the same moments. */
export function recordCloudSync(userId: string, moments: string, time: number): void {
  try {
    const record: CloudSyncRecord = {
      hash: hash(moments),
      time,
      ids: listMomentItemIds(moments).map(shortenId),
    };
    SyncStorage.setItem(toStorageKey(userId), JSON.stringify(record));
  } catch {
    // Ignore the error, because the storage is full. Without the record, the same moments are
    // uploaded again, which does no harm.
  }
}

export const clearCloudSyncRecord = (userId: string): void =>
  SyncStorage.removeItem(toStorageKey(userId));

const readCloudSyncRecord = (userId: string) =>
  readStoredJson<CloudSyncRecord | null>(toStorageKey(userId), null);

/**
 * Returns the time of the last sync with the cloud, and a function that checks whether an item
 * existed both on this device and in the cloud at that time.
 */
export function readLastCloudSync(userId: string): {
  time?: number;
  wasInSync: (id: string) => boolean;
} {
  const record = readCloudSyncRecord(userId);
  const ids = new Set(record?.ids);
  return { time: record?.time, wasInSync: (id) => ids.has(shortenId(id)) };
}

/**
 * Returns when the given moments were uploaded, or undefined if the cloud does not have them. If
 * this device has never synced moments, returns 0 for an empty list, because there is nothing to
 * upload.
 */
export function findMomentsUploadTime(userId: string, moments: string): number | undefined {
  const record = readCloudSyncRecord(userId);
  if (!record) return moments === '[]' ? 0 : undefined;
  return record.hash === hash(moments) ? record.time : undefined;
}
