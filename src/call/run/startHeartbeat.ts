import { logger } from '@/core/diagnostics';
import { aiConversationApi } from '../session';

export const HEARTBEAT_INTERVAL_MS = 10_000;

/**
 * Reports to the server every ten seconds that the session with this `id` is still running, and
 * passes the remaining call minutes to `onMinutesLeft`. Stops when `signal` is aborted.
 */
export function startHeartbeat(
  id: string,
  signal: AbortSignal,
  onMinutesLeft: (minutes: number) => void,
): void {
  let timer = setTimeout(sendHeartbeat, HEARTBEAT_INTERVAL_MS);

  async function sendHeartbeat(): Promise<void> {
    try {
      const minutes = await aiConversationApi.heartbeat(id);
      if (!signal.aborted) onMinutesLeft(minutes);
    } catch (error) {
      logger.error('[TRTC] heartbeat failed', { id }, error);
    }
    if (!signal.aborted) timer = setTimeout(sendHeartbeat, HEARTBEAT_INTERVAL_MS);
  }

  signal.addEventListener('abort', () => clearTimeout(timer));
}
