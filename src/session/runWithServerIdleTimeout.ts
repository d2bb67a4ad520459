import { watchRequests } from './watchRequests';

const IDLE_TIMEOUT_MS = 10_000;

/** Functions that restart the timers of all running calls of `runWithServerIdleTimeout`. */
const restartFunctions = new Set<() => void>();

/**
 * Restarts the idle timeout of `runWithServerIdleTimeout`. Requests through `http` call this
 * automatically. Other transfers, such as file downloads, must call it whenever data arrives.
 */
export function reportServerProgress(): void {
  restartFunctions.forEach((restart) => restart());
}

/**
 * Runs `work`. If no data is sent or received for 10 seconds, aborts `signal` and rejects.
 *
 * The timeout also cancels all requests that have started in the meantime, even those of other
 * code. So use this function only during a sign-in or sign-out, when the user can do nothing else.
 */
export async function runWithServerIdleTimeout<Result>(
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const controller = new AbortController();
  const { signal } = controller;
  const timeout = new Promise<never>((_, reject) => {
    signal.addEventListener('abort', () => reject(new Error('The server does not respond')));
  });
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimer = () => {
    clearTimeout(timer);
    timer = setTimeout(() => controller.abort(), IDLE_TIMEOUT_MS);
  };

  restartTimer();
  restartFunctions.add(restartTimer);
  const stopWatching = watchRequests(signal, reportServerProgress);
  try {
    return await Promise.race([work(signal), timeout]);
  } finally {
    stopWatching();
    restartFunctions.delete(restartTimer);
    clearTimeout(timer);
  }
}
