import { AbortedError } from '@/core/events';
import type { NumberRange } from './blockedFlow';

/** Returns a random integer from `min` up to, but not including, `max`. */
export const rand = ({ min, max }: NumberRange): number =>
  min + Math.floor(Math.random() * (max - min));

/** Resolves after the given time. Rejects with an `AbortedError` as soon as the signal is aborted. */
export function delay(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const abort = () => {
      clearTimeout(timer);
      reject(new AbortedError('Aborted'));
    };
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', abort);
      resolve();
    }, ms);
    if (signal?.aborted) abort();
    else signal?.addEventListener('abort', abort, { once: true });
  });
}
