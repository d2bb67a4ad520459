import { AI_BEHAVIOR_CONFIG } from '@/ai/prompt/behaviorConfig';

/**
 * Whether the model is also asked for new memories in this round of group replies, which happens
 * every few rounds. `interactionCount` is the number of earlier rounds.
 */
export const shouldExtractGroupMemoriesThisRound = (interactionCount = 0): boolean =>
  (interactionCount + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
