import { apiClient } from '@/core/api';
import { tryParse } from '@/core/app';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { MomentItem } from '@/model';

/** The moments that this device and the cloud had alike. */
interface CloudCopy {
  hash: string;
  /** When the cloud got them. */
  time: number;
  /** Of the moments, their comments and their likes, shortened. Earlier versions did not note them. */
  ids?: string[];
}

/** The key of what the device keeps for an account that signs out, in one environment. */
export const accountKey = (prefix: string, userId: string): string =>
  `${prefix}${apiClient.getEnv()}:${encodeURIComponent(userId)}`;

const keyOf = (userId: string): string => accountKey('moments_in_cloud:', userId);

/** A second copy of a long list could fill the store. */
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

/** So much of an id is random enough, and thousands of them have to find room. */
const shorten = (id: string): string => id.slice(0, 13);

/** Who liked which moment, with as much of both as is left when it is shortened. */
export const toLikeId = (momentId: string, userId: string): string =>
  `${userId.slice(-6)}-${momentId}`;

function listIds(moments: string): string[] {
  const list = tryParse(moments) as MomentItem[] | undefined;
  if (!Array.isArray(list)) return [];
  return list.flatMap(({ id, comments = [], likes = [] }) => [
    id,
    ...comments.map((comment) => comment.id),
    ...likes.map((userId) => toLikeId(id, userId)),
  ]);
}

/** Remembers that the cloud has got these moments from this device, or the other way round. */
export function noteCloudCopy(userId: string, moments: string, time: number): void {
  try {
    const copy: CloudCopy = { hash: hash(moments), time, ids: listIds(moments).map(shorten) };
    SyncStorage.setItem(keyOf(userId), JSON.stringify(copy));
  } catch {
    // A full store. The same moments are uploaded once more then.
  }
}

export const forgetCloudCopy = (userId: string): void => SyncStorage.removeItem(keyOf(userId));

const read = (userId: string) => readStoredJson<CloudCopy | null>(keyOf(userId), null);

/** When device and cloud last had the same moments, and which these were. */
export function readCloudCopy(userId: string): {
  time?: number;
  holds: (id: string) => boolean;
} {
  const copy = read(userId);
  const ids = new Set(copy?.ids);
  return { time: copy?.time, holds: (id) => ids.has(shorten(id)) };
}

/**
 * Since when the cloud has these moments, or later ones of another device; undefined when it lacks
 * them. A device that never had any has nothing to tell the cloud.
 */
export function findCloudTime(userId: string, moments: string): number | undefined {
  const copy = read(userId);
  if (!copy) return moments === '[]' ? 0 : undefined;
  return copy.hash === hash(moments) ? copy.time : undefined;
}
