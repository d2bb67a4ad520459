import { AbortedError } from '@/core/events';

/**
 * Waits for `work`, but rejects as soon as the signal is aborted. The work itself is not cancelled.
 */
export function waitUnlessAborted<T>(signal: AbortSignal, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const abort = () => reject(new AbortedError());
    if (signal.aborted) abort();
    signal.addEventListener('abort', abort);
    work.then(resolve, reject).finally(() => signal.removeEventListener('abort', abort));
  });
}

/** Resolves after the given time, or rejects as soon as the signal is aborted. */
export async function pause(signal: AbortSignal, durationMs: number): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const elapsed = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, durationMs);
  });
  try {
    await waitUnlessAborted(signal, elapsed);
  } finally {
    clearTimeout(timer);
  }
}
