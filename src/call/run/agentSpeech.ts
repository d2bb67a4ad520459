import { logger } from '@/core/diagnostics';
import { trtcService } from '../room';
import { aiConversationApi, type AiConversationSession } from '../session';
import { SILENCE_PROMPT } from './SilenceDetector';

/**
 * Returns a function that makes the AI agent greet the user. Call it whenever the agent enters the
 * room: after a successful greeting, it does nothing. Never rejects.
 */
export function createGreetFunction(
  { sessionId }: AiConversationSession,
  greeting: string,
): () => Promise<void> {
  let hasGreeted = false;
  return async () => {
    if (hasGreeted || !sessionId) return;
    hasGreeted = true;
    try {
      await aiConversationApi.speak(sessionId, greeting);
    } catch (error) {
      hasGreeted = false;
      logger.error('[TRTC] speak on join failed', { sessionId }, error);
    }
  };
}

/** Makes the AI agent begin a new topic. Never rejects. */
export async function askForNewTopic(
  { uid, taskId }: AiConversationSession,
  botId: string,
): Promise<void> {
  if (!uid || !taskId) return;
  try {
    await trtcService.sendTextToAI({ sender: uid, botId }, SILENCE_PROMPT);
  } catch (error) {
    logger.error('[TRTC-AI] silence prompt failed', error);
  }
}
