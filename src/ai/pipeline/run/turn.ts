import { getContacts } from '@/core/state';
import { hasAssistantRecalledInMessages } from '../../recall/roleRecall';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import {
  getRateLimitedTypes,
  isFirstAsyncTurnToday,
  syncRecalledCountFromHistory,
} from '../limits/dailyLimits';
import { detectPendingEvents } from '../moments/pendingMomentEvents';
import type { ReplyRun } from './ReplyRun';

/** How many replies the role has completed. */
export const getInteractionCount = (contactId: string): number =>
  getContacts().find(({ id }) => id === contactId)?.interactionCount ?? 0;

/** What sets this reply of a role apart from its others. */
export function planReplyTurn({ contact: { id }, window, input, isImmersive }: ReplyRun) {
  const { moments, profile } = input;
  const isAsyncTurn =
    !isImmersive && (getInteractionCount(id) + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
  syncRecalledCountFromHistory(id, window);
  return {
    isAsyncTurn,
    pendingEvents: isAsyncTurn && profile.id ? detectPendingEvents(moments, profile.id, id) : [],
    rateLimitedTypes: getRateLimitedTypes(id),
    hasRecalledInConversation: hasAssistantRecalledInMessages(window),
    isFirstAsyncTurnToday: isAsyncTurn && isFirstAsyncTurnToday(id),
  };
}

export type ReplyTurn = ReturnType<typeof planReplyTurn>;
