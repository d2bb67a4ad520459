import { logger } from '@/core/diagnostics';
import { aiConversationApi } from '../session';

export const HEARTBEAT_INTERVAL_MS = 10_000;

/**
 * Reports to the server every ten seconds that the call is still running, and passes the remaining
 * call minutes to `onMinutesLeft`. Returns a function that stops the heartbeat.
 */
export function startHeartbeat(id: string, onMinutesLeft: (minutes: number) => void): () => void {
  let isStopped = false;
  let timer = setTimeout(sendHeartbeat, HEARTBEAT_INTERVAL_MS);

  async function sendHeartbeat(): Promise<void> {
    try {
      const minutes = await aiConversationApi.heartbeat(id);
      if (!isStopped) onMinutesLeft(minutes);
    } catch (error) {
      logger.error('[TRTC] heartbeat failed', { id }, error);
    }
    if (!isStopped) timer = setTimeout(sendHeartbeat, HEARTBEAT_INTERVAL_MS);
  }

  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
}
