import type { GenericAbortSignal } from 'axios';
import { http } from '@/core/api/http';
import { createChildController } from '@/core/events/signals';

const IDLE_TIMEOUT_MS = 10_000;

/**
 * Runs work that sends requests. If there is no successful response and no upload progress for 10
 * seconds, rejects and cancels all requests that were sent since the start of the work, including
 * requests of other code. The work itself continues.
 */
export async function withIdleTimeout<Result>(work: () => Promise<Result>): Promise<Result> {
  const idleAbort = new AbortController();
  const timeout = new Promise<never>((_, reject) => {
    idleAbort.signal.addEventListener('abort', () =>
      reject(new Error('The server does not respond')),
    );
  });
  let timer: ReturnType<typeof setTimeout> | undefined;
  let hasEnded = false;
  const restartTimer = () => {
    clearTimeout(timer);
    // When the work has ended, do not start the timer again, because it would cancel requests of
    // other code that still run.
    if (!hasEnded) timer = setTimeout(() => idleAbort.abort(), IDLE_TIMEOUT_MS);
  };

  const stopWatching = watchRequests({ signal: idleAbort.signal, onActivity: restartTimer });
  restartTimer();
  try {
    return await Promise.race([work(), timeout]);
  } finally {
    hasEnded = true;
    clearTimeout(timer);
    stopWatching();
  }
}

interface WatchRequestsOptions {
  /** Aborting this signal cancels all requests that are being watched. */
  signal: AbortSignal;
  /** Called for each request, each upload progress and each successful response. */
  onActivity: () => void;
}

/**
 * Watches all requests that the app sends until the returned function is called. Uploads that are
 * still running then continue to report their progress.
 */
function watchRequests({ signal, onActivity }: WatchRequestsOptions): () => void {
  const { request, response } = http.interceptors;
  const requestInterceptor = request.use((config) => {
    onActivity();
    const { signal: ownSignal, onUploadProgress } = config;
    return Object.assign(config, {
      signal: ownSignal ? combineSignals(ownSignal, signal) : signal,
      onUploadProgress: (event: Parameters<NonNullable<typeof onUploadProgress>>[0]) => {
        onActivity();
        onUploadProgress?.(event);
      },
    });
  });
  const responseInterceptor = response.use((received) => {
    onActivity();
    return received;
  });
  return () => {
    request.eject(requestInterceptor);
    response.eject(responseInterceptor);
  };
}

/** Returns a signal that is aborted when `ownSignal` or `timeoutSignal` is aborted. */
function combineSignals(ownSignal: GenericAbortSignal, timeoutSignal: AbortSignal): AbortSignal {
  const controller = createChildController(timeoutSignal);
  if (ownSignal.aborted) controller.abort();
  else ownSignal.addEventListener?.('abort', () => controller.abort());
  return controller.signal;
}
