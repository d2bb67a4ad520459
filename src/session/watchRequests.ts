import type { GenericAbortSignal } from 'axios';
import { http } from '@/core/api/http';
import { createChildAbortController } from '@/core/events/signals';

/**
 * Returns a signal that is aborted as soon as one of the two signals is aborted. The listener on
 * `ownSignal` is never removed, which is harmless because only a few requests use this function.
 */
function combineSignals(ownSignal: GenericAbortSignal, signal: AbortSignal): AbortSignal {
  const controller = createChildAbortController(signal);
  if (ownSignal.aborted) controller.abort();
  else ownSignal.addEventListener?.('abort', () => controller.abort());
  return controller.signal;
}

/**
 * Watches all requests of the app that start from now on. Calls `onProgress` whenever a request
 * starts, transfers data or succeeds. Cancels the requests when `signal` is aborted. The returned
 * function stops watching new requests, but not requests that have already started.
 */
export function watchRequests(signal: AbortSignal, onProgress: () => void): () => void {
  const { request, response } = http.interceptors;
  const requestInterceptor = request.use((config) => {
    const { onUploadProgress, onDownloadProgress } = config;
    onProgress();
    return Object.assign(config, {
      signal: config.signal ? combineSignals(config.signal, signal) : signal,
      onUploadProgress: (event) => {
        onProgress();
        onUploadProgress?.(event);
      },
      onDownloadProgress: (event) => {
        onProgress();
        onDownloadProgress?.(event);
      },
    } satisfies Partial<typeof config>);
  });
  const responseInterceptor = response.use((received) => {
    onProgress();
    return received;
  });
  return () => {
    request.eject(requestInterceptor);
    response.eject(responseInterceptor);
  };
}
