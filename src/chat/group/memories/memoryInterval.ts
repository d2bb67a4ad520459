import { AI_BEHAVIOR_CONFIG } from '@/ai/prompt/behaviorConfig';

/**
 * Whether the next round also asks the model for memories, which happens only once every few
 * rounds. `interactionCount` is the number of completed rounds.
 */
export const shouldExtractGroupMemoriesThisRound = (interactionCount = 0): boolean =>
  (interactionCount + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
