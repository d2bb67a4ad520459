import type { Contact } from '@/model';
import { getContactDefaultValues } from '@/roles/contacts';
import type { RoleActionKindWithDailyLimit } from '../limitedActions';
import { AI_BEHAVIOR_CONFIG } from '../behaviorConfig';
import { getFrequencySettings, shouldEnableByFrequency } from '../frequency';
import type { PendingMomentEvent } from '../pendingMomentEvents';
import type { MessageTypeName } from './actionDocs';

const { RANDOM_FILTER, WX_POST_FREQUENCY } = AI_BEHAVIOR_CONFIG;
const DEFAULT_MAX_REPLY_MESSAGES = 5;

interface ReplyRequirementsInput {
  contact: Partial<Contact>;
  isAsyncTurn: boolean;
  pendingEvents: readonly PendingMomentEvent[];
  rateLimitedTypes: ReadonlySet<RoleActionKindWithDailyLimit>;
  isFirstAsyncTurnToday: boolean;
  hasRecalledInConversation: boolean;
}

/**
 * The messages and actions that the prompt for one reply requests. Some of them are chosen at
 * random, according to the role's frequency settings.
 */
export interface ReplyRequirements {
  minMessages: number;
  maxMessages: number;
  isAsyncTurn: boolean;
  hasEvents: boolean;
  /**
   * Whether the model has to return an object with thoughts (such as new memories) and reactions to
   * moments (posts in the feed), instead of a list of actions.
   */
  isObjectAnswer: boolean;
  offeredTypes: MessageTypeName[];
  recall: 'urged' | 'optional' | 'none';
  mustChangeTapSuffix: boolean;
  mustCreateMemory: boolean;
  mustDraftPost: boolean;
}

export function chooseReplyRequirements(input: ReplyRequirementsInput): ReplyRequirements {
  const { contact, isAsyncTurn, pendingEvents, rateLimitedTypes } = input;
  // If a setting was never changed, use the same default as the role's settings page.
  const { stickersFrequency, pokeFrequency } = getFrequencySettings(contact);
  const { momentFrequency = getContactDefaultValues().momentFrequency } = contact;
  const usualMessages = contact.msgRange?.[1] || DEFAULT_MAX_REPLY_MESSAGES;
  const hasEvents = pendingEvents.length > 0;
  const canRecall = isAsyncTurn && !rateLimitedTypes.has('recalled');
  const recallWhenAllowed = input.hasRecalledInConversation ? 'optional' : 'urged';
  const requiresPost =
    isAsyncTurn &&
    shouldEnableByFrequency(momentFrequency, WX_POST_FREQUENCY.ALWAYS, WX_POST_FREQUENCY.SOMETIMES);

  const availableTypes: [type: MessageTypeName, isOffered: boolean][] = [
    ['text', true],
    ['change_status', true],
    ['ban', true],
    ['transfer', contact.allowTransfer !== false && !rateLimitedTypes.has('transfer')],
    [
      'sticker',
      shouldEnableByFrequency(
        stickersFrequency,
        RANDOM_FILTER.STICKER_ALWAYS,
        RANDOM_FILTER.STICKER_SOMETIMES,
      ),
    ],
    [
      'tap',
      !rateLimitedTypes.has('tap') &&
        shouldEnableByFrequency(
          pokeFrequency,
          RANDOM_FILTER.TAP_ALWAYS,
          RANDOM_FILTER.TAP_SOMETIMES,
        ),
    ],
    ['voice_message', !!contact.voice && contact.voice.frequency !== 'never'],
    ['recalled_message', canRecall],
  ];

  return {
    minMessages: Math.max(1, usualMessages - 1),
    maxMessages: usualMessages + 1,
    isAsyncTurn,
    hasEvents,
    isObjectAnswer: isAsyncTurn || hasEvents,
    offeredTypes: availableTypes.filter(([, isOffered]) => isOffered).map(([type]) => type),
    recall: canRecall ? recallWhenAllowed : 'none',
    mustChangeTapSuffix: isAsyncTurn && input.isFirstAsyncTurnToday,
    mustCreateMemory: requiresPost,
    mustDraftPost: requiresPost && !rateLimitedTypes.has('wx_post'),
  };
}
