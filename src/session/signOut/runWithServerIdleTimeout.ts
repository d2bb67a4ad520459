import type { GenericAbortSignal } from 'axios';
import { http } from '@/core/api/http';
import { createChildAbortController } from '@/core/events/signals';

const IDLE_TIMEOUT_MS = 10_000;

/**
 * Runs `work`, which sends requests. Rejects if no request makes progress for 10 seconds. `work`
 * itself is not stopped, and can still send new requests.
 *
 * The functions that `work` calls take no signal, so the timeout cancels all requests in flight,
 * including those of other code. So use this function only during a sign-in or sign-out, when the
 * user can do nothing else.
 */
export async function runWithServerIdleTimeout<Result>(
  work: () => Promise<Result>,
): Promise<Result> {
  const idleAbort = new AbortController();
  const timeout = new Promise<never>((_, reject) => {
    idleAbort.signal.addEventListener('abort', () =>
      reject(new Error('The server does not respond')),
    );
  });
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimer = () => {
    clearTimeout(timer);
    timer = setTimeout(() => idleAbort.abort(), IDLE_TIMEOUT_MS);
  };

  const stopWatching = watchRequests({
    signal: idleAbort.signal,
    onActivity: restartTimer,
  });
  restartTimer();
  try {
    return await Promise.race([work(), timeout]);
  } finally {
    stopWatching();
    clearTimeout(timer);
  }
}

interface WatchRequestsOptions {
  /** Aborting this signal cancels all requests that are being watched. */
  signal: AbortSignal;
  /** Called when a request starts, uploads more data or succeeds. */
  onActivity: () => void;
}

/**
 * Calls `onActivity` whenever a request of the app makes progress. Returns a function that stops
 * this.
 */
function watchRequests({ signal, onActivity }: WatchRequestsOptions): () => void {
  let isWatching = true;
  // A request that started earlier can still call this function after `isWatching` has become
  // false. Ignore such calls, because they would start the timeout again.
  const reportActivity = () => {
    if (isWatching) onActivity();
  };
  const { request, response } = http.interceptors;
  const requestInterceptor = request.use((config) => {
    reportActivity();
    const { signal: ownSignal, onUploadProgress } = config;
    return Object.assign(config, {
      signal: ownSignal ? combineSignals(ownSignal, signal) : signal,
      onUploadProgress: (event: Parameters<NonNullable<typeof onUploadProgress>>[0]) => {
        reportActivity();
        onUploadProgress?.(event);
      },
    });
  });
  const responseInterceptor = response.use((received) => {
    reportActivity();
    return received;
  });
  return () => {
    isWatching = false;
    request.eject(requestInterceptor);
    response.eject(responseInterceptor);
  };
}

/**
 * Returns a signal that is aborted as soon as one of the two signals is aborted. The listener on
 * `ownSignal` is never removed, which is harmless because only few requests use this function.
 */
function combineSignals(ownSignal: GenericAbortSignal, timeoutSignal: AbortSignal): AbortSignal {
  const controller = createChildAbortController(timeoutSignal);
  if (ownSignal.aborted) controller.abort();
  else ownSignal.addEventListener?.('abort', () => controller.abort());
  return controller.signal;
}
