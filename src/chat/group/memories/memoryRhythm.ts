import { AI_BEHAVIOR_CONFIG } from '@/ai/prompt/behaviorConfig';

/** Whether the round after so many completed ones also says what to remember. */
export const shouldExtractGroupMemoriesThisRound = (interactionCount = 0): boolean =>
  (interactionCount + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
