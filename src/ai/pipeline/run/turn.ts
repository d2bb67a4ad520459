import { getContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { parseRoleRecalledMessageAction } from '@/store/sync';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import {
  getRateLimitedTypes,
  isFirstAsyncTurnToday,
  syncRecalledCountFromHistory,
} from '../limits/dailyLimits';

/** How many replies the role has completed. */
export const getInteractionCount = (contactId: string): number =>
  getContacts().find(({ id }) => id === contactId)?.interactionCount ?? 0;

/** What sets this reply of a role apart from its others. */
export function planReplyTurn(contactId: string, window: readonly LocalMessage[]) {
  const isAsyncTurn =
    (getInteractionCount(contactId) + 1) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
  syncRecalledCountFromHistory(contactId, window);
  return {
    isAsyncTurn,
    rateLimitedTypes: getRateLimitedTypes(contactId),
    hasRecalledInConversation: window.some(parseRoleRecalledMessageAction),
    isFirstAsyncTurnToday: isAsyncTurn && isFirstAsyncTurnToday(contactId),
  };
}

export type ReplyTurn = ReturnType<typeof planReplyTurn>;
