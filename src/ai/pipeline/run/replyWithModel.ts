import { configAtom, isImmersiveRoleplayEnabled, store, updateRole } from '@/core/state';
import { aiFixJson } from '../../reply/aiFixJson';
import { parseModelReply, parseStory } from '../../reply/parseModelReply';
import type { ParsedAiResponse } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { letRoleBlockUser } from '../blocking/blockDecisions';
import { addMessageIds, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { processReflection } from '../effects/reflection';
import { updateStatusAndTrackMessages } from '../effects/replyEffects';
import { processThoughts } from '../effects/thoughts';
import { markFirstAsyncTurnDone, syncRecalledCountFromHistory } from '../limits/dailyLimits';
import { getEventKey, markEventsProcessed } from '../moments/pendingMomentEvents';
import type { ReplyOutcome } from '../types';
import { deliverReply, storeReplyUnlessCancelled } from './deliverReply';
import { prepareReplyActions } from './prepareReplyActions';
import type { ReplyContext } from './replyContext';
import { EMPTY_REPLY_ERROR, UNREADABLE_REPLY_ERROR } from './replyFailure';
import {
  getCompletedReplyCount,
  planReplyPrompt,
  requestReply,
  type ModelReply,
  type ReplyPromptPlan,
} from './requestReply';

/**
 * Requests a reply from the model, stores and shows its messages, and applies its other actions.
 * Rejects if the model fails, if the response is unusable, or if the reply was cancelled.
 */
export async function replyWithModel(context: ReplyContext): Promise<ReplyOutcome> {
  const { contact, recentMessages, isImmersive } = context;
  // The plan depends on the role's daily limits. The role may have recalled messages on another
  // device, so count these recalls first.
  syncRecalledCountFromHistory(contact.id, recentMessages);
  const plan = planReplyPrompt(context);
  const reply = await requestReply(context, plan);
  if (!reply.text.trim()) throw new Error(EMPTY_REPLY_ERROR);

  const isStillImmersive = isImmersiveRoleplayEnabled(contact.id);
  if (isStillImmersive !== isImmersive) return { kind: 'storyModeChanged' };
  return isImmersive ? replyWithStory(context, reply) : replyWithActions(context, plan, reply);
}

/** Delivers the next part of a story as a single message. */
async function replyWithStory(
  context: ReplyContext,
  { text, jobId }: ModelReply,
): Promise<ReplyOutcome> {
  const content = parseStory(text);
  if (!content) throw new Error(EMPTY_REPLY_ERROR);
  await deliverActions(context, addMessageIds([{ type: 'text', content }], jobId));
  return { kind: 'replied' };
}

/** Delivers the role's messages, and applies the other actions in the reply. */
async function replyWithActions(
  context: ReplyContext,
  plan: ReplyPromptPlan,
  { text, jobId, promptedContact }: ModelReply,
): Promise<ReplyOutcome> {
  const { run, contact, input } = context;
  const parsed = await run.rejectIfCancelled(parseActions(context, text, plan));
  // Roles do not react to likes, so a like counts as processed as soon as a prompt has mentioned
  // it.
  const likes = plan.pendingEvents.filter(({ type }) => type === 'moment_like');
  markMomentEventsProcessed(contact.id, input.profile.id, likes);
  if (shouldExecuteBan(parsed.messages)) {
    letRoleBlockUser(contact.id);
    return { kind: 'blockedUser' };
  }

  const actions = await prepareReplyActions(context, promptedContact, parsed.messages, jobId);
  // The user has paid for the reply, so show an error instead of nothing.
  if (actions.length === 0) throw new Error(EMPTY_REPLY_ERROR);
  const hasMessages = await deliverActions(context, actions);
  if (hasMessages) await applyThoughtsAndReflection(context, plan, parsed);
  return { kind: 'replied' };
}

async function parseActions(
  { askModel, contact }: ReplyContext,
  reply: string,
  { isAsyncTurn }: ReplyPromptPlan,
): Promise<ParsedAiResponse> {
  const parsed = await parseModelReply(reply, {
    name: contact.name,
    isAsyncTurn,
    repair: (format) => aiFixJson(reply, store.get(configAtom), format, askModel),
  });
  if (!parsed) throw new Error(UNREADABLE_REPLY_ERROR);
  return parsed;
}

/**
 * Stores the role's messages, applies its other actions, and shows the messages. Resolves to true
 * if the reply contains any messages. If the reply was cancelled, changes nothing and rejects.
 */
async function deliverActions(
  context: ReplyContext,
  actions: ActionWithMessageId[],
): Promise<boolean> {
  const { run, contact, recentMessages, isImmersive } = context;
  const { chat } = run;
  const messages = transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    actions,
    isImmersive ? undefined : getVoiceGuideInfo(actions, getCompletedReplyCount(contact.id) + 1),
    chat.getLastMessageTime(recentMessages),
  ).map((message) => ({ ...message, replyToUserMessageId: run.triggerId }));
  chat.lastMessageTime = messages.at(-1)?.createdAt ?? chat.lastMessageTime;

  await storeReplyUnlessCancelled(context, messages);
  // Do not add an `await` below this line: the reply must take effect completely or not at all.
  updateRole(contact.id, { interactionCount: getCompletedReplyCount(contact.id) + 1 });
  updateStatusAndTrackMessages(actions, contact);
  updatePendingMessages(contact.id, 'add', messages);
  deliverReply(context, messages);
  return messages.length > 0;
}

/**
 * Applies the role's thoughts (such as new memories) and its reactions to moments (posts in the
 * feed), while the chat is still displaying the messages. Rejects if the reply is cancelled during
 * this time, for example by a sign-out, so that `generateReply` stops displaying the messages.
 */
async function applyThoughtsAndReflection(
  { run, contact, input }: ReplyContext,
  { isFirstAsyncTurnToday, pendingEvents }: ReplyPromptPlan,
  { thoughts, reflection }: ParsedAiResponse,
): Promise<void> {
  if (thoughts.length > 0) {
    await run.rejectIfCancelled(processThoughts(thoughts, contact, contact.momentFrequency));
    if (isFirstAsyncTurnToday) markFirstAsyncTurnDone(contact.id);
  }
  if (reflection.length > 0) {
    processReflection(reflection, contact.id);
    markMomentEventsProcessed(contact.id, input.profile.id, pendingEvents);
  }
}

/**
 * Records the user's actions in the moments feed as processed, so that later prompts do not mention
 * them.
 */
function markMomentEventsProcessed(
  contactId: string,
  userId: string,
  events: ReplyPromptPlan['pendingEvents'],
): void {
  if (events.length === 0) return;
  markEventsProcessed(
    contactId,
    events.map((event) => getEventKey(event, userId)),
  );
}
