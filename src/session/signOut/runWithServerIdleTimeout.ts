import type { AxiosProgressEvent, GenericAbortSignal } from 'axios';
import { http } from '@/core/api/http';
import { createChildAbortController } from '@/core/events/signals';

const IDLE_TIMEOUT_MS = 10_000;

/**
 * Runs `work`, which sends requests. If no request makes progress for 10 seconds, aborts the signal
 * that `work` has received, cancels all requests that have started in the meantime, and rejects. The
 * time between requests also counts, because other steps can hang, too, such as the download of a
 * file.
 *
 * The requests that are cancelled include those of other code. So use this function only during a
 * sign-in or sign-out, when the user can do nothing else.
 */
export async function runWithServerIdleTimeout<Result>(
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const idleAbort = new AbortController();
  const { signal } = idleAbort;
  const timeout = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(new Error('The server does not respond')));
  });
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimer = () => {
    clearTimeout(timer);
    timer = setTimeout(() => idleAbort.abort(), IDLE_TIMEOUT_MS);
  };

  const stopWatching = watchRequests(signal, restartTimer);
  restartTimer();
  try {
    return await Promise.race([work(signal), timeout]);
  } finally {
    stopWatching();
    clearTimeout(timer);
  }
}

/**
 * Watches all requests that the app sends through `http` from now on. Calls `onProgress` whenever
 * such a request starts, transfers data or succeeds, and cancels these requests when `signal` is
 * aborted. Returns a function that stops watching.
 */
function watchRequests(signal: AbortSignal, onProgress: () => void): () => void {
  let isWatching = true;
  // A request that started earlier can still call this function after `isWatching` has become
  // false. Ignore such calls, because they would start the timeout again.
  const reportProgress = () => {
    if (isWatching) onProgress();
  };
  const reportProgressAndCall =
    (listener?: (event: AxiosProgressEvent) => void) => (event: AxiosProgressEvent) => {
      reportProgress();
      listener?.(event);
    };
  const { request, response } = http.interceptors;
  const requestInterceptor = request.use((config) => {
    reportProgress();
    return Object.assign(config, {
      signal: config.signal ? combineSignals(config.signal, signal) : signal,
      onUploadProgress: reportProgressAndCall(config.onUploadProgress),
      onDownloadProgress: reportProgressAndCall(config.onDownloadProgress),
    });
  });
  const responseInterceptor = response.use((received) => {
    reportProgress();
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
 * `ownSignal` is never removed, which is harmless because only a few requests use this function.
 */
function combineSignals(ownSignal: GenericAbortSignal, timeoutSignal: AbortSignal): AbortSignal {
  const controller = createChildAbortController(timeoutSignal);
  if (ownSignal.aborted) controller.abort();
  else ownSignal.addEventListener?.('abort', () => controller.abort());
  return controller.signal;
}
