import { logger } from '@/core/diagnostics';
import { aiConversationApi } from '../session';

export const HEARTBEAT_MS = 10_000;

/** Tells the server that the call still runs, until the returned function is called. */
export function startHeartbeat(id: string, onMinutesLeft: (minutes: number) => void): () => void {
  let isOver = false;
  let timer = setTimeout(beat, HEARTBEAT_MS);

  async function beat(): Promise<void> {
    try {
      const minutes = await aiConversationApi.heartbeat(id);
      if (!isOver) onMinutesLeft(minutes);
    } catch (error) {
      logger.error('[TRTC] heartbeat failed', { id }, error);
    }
    if (!isOver) timer = setTimeout(beat, HEARTBEAT_MS);
  }

  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
