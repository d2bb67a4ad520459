import { http } from '@/core/api/http';

const IDLE_TIMEOUT_MS = 10_000;

/**
 * Runs work that sends requests. If there is no response and no upload progress for 10 seconds,
 * rejects and cancels all requests that were sent since the start of the work, including requests
 * of other code.
 */
export async function withIdleTimeout<Result>(work: () => Promise<Result>): Promise<Result> {
  const requests = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimer = () => {
    clearTimeout(timer);
    timer = setTimeout(() => requests.abort(), IDLE_TIMEOUT_MS);
  };
  const timeout = new Promise<never>((_, reject) => {
    requests.signal.addEventListener('abort', () =>
      reject(new Error('The server does not respond')),
    );
  });

  const { request, response } = http.interceptors;
  const requestInterceptor = request.use((config) => {
    restartTimer();
    return Object.assign(config, { signal: requests.signal, onUploadProgress: restartTimer });
  });
  const responseInterceptor = response.use((received) => {
    restartTimer();
    return received;
  });
  restartTimer();
  try {
    return await Promise.race([work(), timeout]);
  } finally {
    clearTimeout(timer);
    request.eject(requestInterceptor);
    response.eject(responseInterceptor);
  }
}
