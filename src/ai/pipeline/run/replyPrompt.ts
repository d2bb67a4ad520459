import type { Contact } from '@/model';
import type { AiRequestMessage } from '../../jobs/completionRequest';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import { buildChatCompletionRequest } from '../../prompt/chat/buildChatCompletionRequest';
import { buildImmersiveRoleplayRequest } from '../../prompt/immersive/immersivePrompt';
import type { RoleActionKindWithDailyLimit } from '../../prompt/limitedActions';
import type { PendingMomentEvent } from '../../prompt/pendingMomentEvents';
import { hasAssistantRecalledInMessages } from '../../recall/roleRecall';
import { getRateLimitedTypes } from '../limits/dailyLimits';
import { isFirstAsyncTurnToday } from '../limits/firstAsyncTurn';
import { detectPendingEvents } from '../moments/pendingMomentEvents';
import { getStickersForPrompt } from '../stickers/replyStickers';
import type { ReplyContext } from './replyContext';
import { getNextReplyNumber } from './replyCount';

/** The optional parts of a prompt. The parser of the reply must expect the same parts. */
export interface ReplyPromptOptions {
  /** Whether the model writes new memories and reactions to posts, in addition to the reply. */
  isAsyncTurn: boolean;
  isFirstAsyncTurnToday: boolean;
  /** The user's actions in the moments feed to which the role should react. */
  pendingEvents: PendingMomentEvent[];
  /** The kinds of actions for which the role has reached its daily limit. */
  rateLimitedTypes: Set<RoleActionKindWithDailyLimit>;
  /** Whether the recent messages contain a message that the role has recalled. */
  hasRecalledInConversation: boolean;
}

export function chooseReplyPromptOptions({
  contact: { id },
  recentMessages,
  moments,
  profile,
  isStoryMode,
}: ReplyContext): ReplyPromptOptions {
  const isAsyncTurn =
    !isStoryMode && getNextReplyNumber(id) % AI_BEHAVIOR_CONFIG.THINKING_INTERVAL === 0;
  return {
    isAsyncTurn,
    isFirstAsyncTurnToday: isAsyncTurn && isFirstAsyncTurnToday(id),
    pendingEvents: isAsyncTurn && profile.id ? detectPendingEvents(moments, profile.id, id) : [],
    rateLimitedTypes: getRateLimitedTypes(id),
    hasRecalledInConversation: hasAssistantRecalledInMessages(recentMessages),
  };
}

/**
 * Builds the request for the role's reply. `contact` is the role's newest record, which may be newer
 * than the one in `context`.
 */
export function buildReplyPrompt(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  contact: Contact,
): AiRequestMessage[] {
  const { recentMessages: messages, profile, moments, isStoryMode } = context;
  const extraContext = context.event?.prompt;
  if (isStoryMode) {
    return buildImmersiveRoleplayRequest({ messages, contact, profile, extraContext });
  }
  return buildChatCompletionRequest({
    ...promptOptions,
    messages,
    contact,
    moments,
    profile,
    remoteStickerListForAI: getStickersForPrompt(),
    extraContext,
  }).messages;
}
