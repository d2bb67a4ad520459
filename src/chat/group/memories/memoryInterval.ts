import { AI_BEHAVIOR_CONFIG } from '@/ai/prompt/behaviorConfig';

/**
 * The AI is asked for new memories only every few rounds of group replies. `interactionCount` is
 * the number of earlier rounds.
 */
export const shouldExtractGroupMemoriesThisRound = (interactionCount = 0): boolean =>
  (interactionCount + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
