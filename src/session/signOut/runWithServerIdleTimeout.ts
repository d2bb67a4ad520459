import type { GenericAbortSignal } from 'axios';
import { http } from '@/core/api/http';
import { createChildController } from '@/core/events/signals';

const IDLE_TIMEOUT_MS = 10_000;

/**
 * Runs work that sends requests. If there is no successful response and no upload progress for 10
 * seconds, rejects and cancels all requests that were sent since the start of the work. The work
 * itself continues.
 *
 * This also cancels requests of other code. So use this function only during a sign-in or sign-out,
 * when the user waits and can do nothing else.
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

  const stopWatching = watchRequests({ signal: idleAbort.signal, onActivity: restartTimer });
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
  /** Called for each request, each upload progress and each successful response. */
  onActivity: () => void;
}

/** Watches all requests that the app sends, until the returned function is called. */
function watchRequests({ signal, onActivity }: WatchRequestsOptions): () => void {
  let isWatching = true;
  // Requests can still be running when the watching ends, and continue to report their progress.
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
 * Returns a signal that is aborted when `ownSignal` or `timeoutSignal` is aborted. `ownSignal` keeps
 * its listener after the request, which is harmless because only few requests are watched.
 */
function combineSignals(ownSignal: GenericAbortSignal, timeoutSignal: AbortSignal): AbortSignal {
  const controller = createChildController(timeoutSignal);
  if (ownSignal.aborted) controller.abort();
  else ownSignal.addEventListener?.('abort', () => controller.abort());
  return controller.signal;
}
