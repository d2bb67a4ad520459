import { apiClient } from '@/core/api';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';

/**
 * Describes the moments (posts in the feed) at the last sync with the cloud, so that the app can
 * detect later changes.
 */
interface CloudSyncRecord {
  hash: string;
  /** When the moments were uploaded, in milliseconds. */
  time: number;
  /**
   * The ids of the moments, comments and likes, shortened to save storage. Missing in records from
   * early app versions.
   */
  ids?: string[];
}

/**
 * Returns a storage key that contains the user's id, for data that stays on the device after a
 * sign-out.
 */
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
 * Returns an id for a user's like of a moment. `shortenId` later cuts this id to 13 characters.
 * Only the end of the user's id is included, so that enough of the moment's id remains.
 */
export const toLikeId = (momentId: string, userId: string): string =>
  `${userId.slice(-6)}-${momentId}`;

function extractIdsFromMomentsJson(moments: string): string[] {
  const list = tryParse(moments) as MomentItem[] | undefined;
  if (!Array.isArray(list)) return [];
  return list.flatMap(({ id, comments = [], likes = [] }) => [
    id,
    ...comments.map((comment) => comment.id),
    ...likes.map((userId) => toLikeId(id, userId)),
  ]);
}

/**
 * Records that the device and the cloud now have the same moments (posts in the feed). `moments`
 * contains them as JSON.
 */
export function recordCloudSync(userId: string, moments: string, time: number): void {
  try {
    const record: CloudSyncRecord = {
      hash: hash(moments),
      time,
      ids: extractIdsFromMomentsJson(moments).map(shortenId),
    };
    SyncStorage.setItem(toStorageKey(userId), JSON.stringify(record));
  } catch {
    // Saving the record fails only if the storage is full. Ignore this error, because a missing
    // record does no harm: the app then uploads the same moments again.
  }
}

export const deleteCloudSyncRecord = (userId: string): void =>
  SyncStorage.removeItem(toStorageKey(userId));

const readCloudSyncRecord = (userId: string) =>
  readStoredJson<CloudSyncRecord | null>(toStorageKey(userId), null);

/**
 * Returns the time of the last sync with the cloud. `wasInSync` returns whether an item was on this
 * device and in the cloud at that time. If such an item is now missing on one side, it was deleted
 * there.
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
 * Returns the time at which `moments` (the posts in the feed, as JSON) were uploaded, or undefined
 * if they must still be uploaded. Returns 0 if there was never anything to upload.
 */
export function findMomentsUploadTime(userId: string, moments: string): number | undefined {
  const record = readCloudSyncRecord(userId);
  if (!record) return moments === '[]' ? 0 : undefined;
  return record.hash === hash(moments) ? record.time : undefined;
}

/**
 * Whether the cloud has exactly these moments (posts in the feed), so that there is nothing to
 * upload.
 */
export const areMomentsInCloud = (userId: string, moments: string): boolean =>
  findMomentsUploadTime(userId, moments) !== undefined;
