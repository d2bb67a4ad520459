import { AI_BEHAVIOR_CONFIG } from '@/ai/prompt/behaviorConfig';

/**
 * Whether this round of replies in a group also asks the model for memories, which happens once
 * every few rounds. `interactionCount` is the number of earlier rounds.
 */
export const shouldExtractGroupMemoriesThisRound = (interactionCount = 0): boolean =>
  (interactionCount + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
