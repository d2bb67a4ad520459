import { apiClient } from '@/core/api';
import { readStoredJson, SyncStorage } from '@/core/state';

/** The moments that this device and the cloud had alike. */
interface CloudCopy {
  hash: string;
  /** When the cloud got them. */
  time: number;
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

/** Remembers that the cloud has got these moments from this device, or the other way round. */
export function noteCloudCopy(userId: string, moments: string, time: number): void {
  try {
    SyncStorage.setItem(keyOf(userId), JSON.stringify({ hash: hash(moments), time }));
  } catch {
    // A full store. The same moments are uploaded once more then.
  }
}

export const forgetCloudCopy = (userId: string): void => SyncStorage.removeItem(keyOf(userId));

/**
 * Since when the cloud has these moments, or later ones of another device; undefined when it lacks
 * them. A device that never had any has nothing to tell the cloud.
 */
export function findCloudTime(userId: string, moments: string): number | undefined {
  const copy = readStoredJson<CloudCopy | null>(keyOf(userId), null);
  if (!copy) return moments === '[]' ? 0 : undefined;
  return copy.hash === hash(moments) ? copy.time : undefined;
}
