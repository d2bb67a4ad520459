import { getSessionSignal } from '../events/signals';

/** The delay before a slow request is sent a second time. Most requests end much sooner. */
const RESEND_IF_NO_RESPONSE_AFTER_MS = 8000;

/** Resolves to true after the delay, or to false as soon as the request has ended. */
function isPendingAfter(delayMs: number, request: Promise<unknown>): Promise<boolean> {
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve(true), delayMs);
    const handleEnd = () => {
      clearTimeout(timer);
      resolve(false);
    };
    request.then(handleEnd, handleEnd);
  });
}

/**
 * Sends a second request if the first gets no response for some seconds, and resolves to the
 * response that arrives first. Rejects if both requests fail.
 *
 * This helps after a short loss of connection, for example in a tunnel, when the first request
 * would fail only after its timeout of a minute.
 *
 * `send` must pass the signal to its request. The signal cancels the slower request. Otherwise, the
 * API client would show an error if the slower request failed after the other one had succeeded.
 */
export async function requestTwiceIfSlow<Result>(
  send: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const session = getSessionSignal();
  const requests = new AbortController();
  try {
    const first = send(requests.signal);
    const isSlow = await isPendingAfter(RESEND_IF_NO_RESPONSE_AFTER_MS, first);
    if (!isSlow || session.aborted) return await first;
    const second = send(requests.signal);
    const firstOrElseSecond = first.catch(() => second);
    return await Promise.race([firstOrElseSecond, second.catch(() => firstOrElseSecond)]);
  } finally {
    requests.abort();
  }
}
