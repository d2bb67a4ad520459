import { atomStore, configAtom } from '@/core/state';
import { aiFixJson } from '../../reply/aiFixJson';
import { extractStoryModeReplyText } from '../../reply/extractStoryModeReplyText';
import { parseModelReply } from '../../reply/parseModelReply';
import type { ParsedAiResponse } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { markUserBlockedByRoleAndShowToast } from '../blocking/blockDecisions';
import { assignIdsToReplyMessages, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { updateRoleStatusAndSendAnalytics } from '../effects/replyEffects';
import { markMomentEventsProcessed } from '../moments/pendingMomentEvents';
import type { ReplyOutcome } from '../types';
import { applyThoughtsAndReflection } from './applyThoughtsAndReflection';
import { createReplyMessages } from './createReplyMessages';
import { deliverReply } from './deliverReply';
import { filterReplyAndAddImagesAndIds } from './filterReplyAndAddImagesAndIds';
import type { ReplyContext } from './replyContext';
import { countReply, getNextReplyNumber } from './replyCount';
import { EMPTY_REPLY_ERROR_TEXT, UNREADABLE_REPLY_ERROR_TEXT } from './replyFailure';
import type { ReplyPromptOptions } from './replyPrompt';
import type { ModelReply } from './requestReply';

/**
 * Adds the next part of a story to the chat, as a single message. Rejects if the reply was
 * cancelled or contains no text.
 */
export async function addStoryToChat(
  context: ReplyContext,
  { text, jobId }: ModelReply,
): Promise<ReplyOutcome> {
  const content = extractStoryModeReplyText(text);
  if (!content) throw new Error(EMPTY_REPLY_ERROR_TEXT);
  await applyActions(context, assignIdsToReplyMessages([{ type: 'text', content }], jobId));
  return { kind: 'replied' };
}

/**
 * Adds the messages of a reply to the chat, and applies the other actions that the model has
 * written. Rejects if the reply was cancelled or is unusable.
 */
export async function addReplyToChat(
  context: ReplyContext,
  promptOptions: ReplyPromptOptions,
  reply: ModelReply,
): Promise<ReplyOutcome> {
  const { attempt, contact, profile } = context;
  const { isAsyncTurn, pendingEvents } = promptOptions;
  const parsed = await attempt.rejectIfCancelled(
    parseOrRepairReply(context, reply.text, isAsyncTurn),
  );
  if (shouldExecuteBan(parsed.messages)) {
    markUserBlockedByRoleAndShowToast(contact.id);
    return { kind: 'blockedUser' };
  }

  const actions = await filterReplyAndAddImagesAndIds(context, parsed.messages, reply);
  // The user has paid for the reply, so show an error instead of nothing.
  if (actions.length === 0) throw new Error(EMPTY_REPLY_ERROR_TEXT);
  const { hasMessages } = await applyActions(context, actions);
  // Roles never react to likes, so mention each like in only one prompt. Posts and comments stay in
  // the prompts until the role has reacted to them.
  const likes = pendingEvents.filter(({ type }) => type === 'moment_like');
  markMomentEventsProcessed(contact.id, profile.id, likes);
  if (hasMessages) await applyThoughtsAndReflection(context, promptOptions, parsed);
  return { kind: 'replied' };
}

async function parseOrRepairReply(
  { askModel, contact }: ReplyContext,
  text: string,
  isAsyncTurn: boolean,
): Promise<ParsedAiResponse> {
  const parsed = await parseModelReply(text, {
    name: contact.name,
    isAsyncTurn,
    repair: (format) => aiFixJson(text, atomStore.get(configAtom), format, askModel),
  });
  if (!parsed) throw new Error(UNREADABLE_REPLY_ERROR_TEXT);
  return parsed;
}

/**
 * Stores and shows the role's messages, and applies its other actions. If the reply was cancelled,
 * changes nothing and rejects.
 */
async function applyActions(
  context: ReplyContext,
  actions: ActionWithMessageId[],
): Promise<{ hasMessages: boolean }> {
  const { attempt, contact, recentMessages, isStoryMode } = context;
  const voiceGuide = isStoryMode
    ? undefined
    : getVoiceGuideInfo(actions, getNextReplyNumber(contact.id));
  const messages = createReplyMessages(contact, actions, recentMessages, voiceGuide).map(
    (message) => ({ ...message, replyToUserMessageId: attempt.triggerId }),
  );
  const applyOtherActions = () => {
    countReply(contact.id);
    updateRoleStatusAndSendAnalytics(actions, contact);
  };
  const hasMessages = messages.length > 0;
  // `deliverReply` may delete earlier replies, so skip it if this reply contains no messages, for
  // example only a new status of the role.
  if (hasMessages) await deliverReply(context, messages, applyOtherActions);
  else applyOtherActions();
  return { hasMessages };
}
