import { AI_BEHAVIOR_CONFIG } from '@/ai/prompt/behaviorConfig';

/**
 * Whether the model also returns memories in the next round. `interactionCount` is the number of
 * completed rounds.
 */
export const shouldExtractGroupMemoriesThisRound = (interactionCount = 0): boolean =>
  (interactionCount + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
