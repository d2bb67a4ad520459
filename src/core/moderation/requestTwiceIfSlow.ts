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
 * Sends a second request if there is no response after a few seconds, and resolves to the first
 * response. After a short loss of connection, the first request can hang until its timeout of a
 * minute. Use this only for requests that change nothing and cost nothing.
 *
 * `send` must pass the signal to its request. Otherwise, the API client would show an error if the
 * slower request failed.
 */
export async function requestTwiceIfSlow<Result>(
  send: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const session = getSessionSignal();
  const requests = new AbortController();
  try {
    const first = send(requests.signal);
    const isSlow = await isPendingAfter(RESEND_IF_NO_RESPONSE_AFTER_MS, first);
    // After a sign-out, do not send the request again.
    if (!isSlow || session.aborted) return await first;
    const second = send(requests.signal);
    // If one request fails, wait for the other one.
    return await Promise.race([first.catch(() => second), second.catch(() => first)]);
  } finally {
    requests.abort();
  }
}
