import { queryClient, queryKeys } from '@/core/query';
import { configAtom, isImmersiveRoleplayEnabled, store, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { injectRedPacketAction } from '../../red-packets';
import { aiFixJson } from '../../reply/aiFixJson';
import { applySettings } from '../../reply/applySettings';
import { parseModelReply, parseStory } from '../../reply/parseModelReply';
import type { ParsedAiResponse, ReplyAction } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { letRoleBlockUser } from '../blocking/blockDecisions';
import { addMessageIds, type ActionWithMessageId } from '../delivery/replyMessageIds';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { createReplyEffects } from '../effects/replyEffects';
import { markFirstAsyncTurnDone } from '../limits/dailyLimits';
import { processAndCountActions } from '../limits/processAndCountActions';
import { getEventKey, markEventsProcessed } from '../moments/pendingMomentEvents';
import { addStickerImages } from '../stickers/replyStickers';
import type { ReplyOutcome } from '../types';
import { deliverReply, storeReplyIfWanted } from './deliverReply';
import type { ReplyContext } from './replyContext';
import { EMPTY_REPLY_ERROR, UNREADABLE_REPLY_ERROR } from './replyFailure';
import { getInteractionCount, planReplyTurn, requestReply, type ReplyTurn } from './requestReply';

/**
 * Requests a reply from the model, stores and shows its messages, and applies its other actions.
 * Rejects if the model fails, if the response is unusable, or if the reply has become unwanted.
 */
export async function replyWithModel(context: ReplyContext): Promise<ReplyOutcome> {
  const { run, contact, input, isImmersive } = context;
  const turn = planReplyTurn(context);
  const { text, jobId, contact: promptedContact } = await requestReply(context, turn);
  if (!text.trim()) throw new Error(EMPTY_REPLY_ERROR);

  const isStillImmersive = isImmersiveRoleplayEnabled(contact.id);
  if (isStillImmersive !== isImmersive) return { kind: 'storyModeChanged' };
  if (isImmersive) {
    const content = parseStory(text);
    if (!content) throw new Error(EMPTY_REPLY_ERROR);
    await deliverActions(context, addMessageIds([{ type: 'text', content }], jobId));
    return { kind: 'replied' };
  }

  const parsed = await run.rejectIfUnwanted(parseActions(context, text, turn));
  // Roles do not react to likes, so a like counts as processed as soon as a prompt has mentioned
  // it.
  const likes = turn.pendingEvents.filter(({ type }) => type === 'moment_like');
  markMomentEventsProcessed(contact.id, input.profile.id, likes);
  if (shouldExecuteBan(parsed.messages)) {
    letRoleBlockUser(contact.id);
    return { kind: 'blockedUser' };
  }

  const actions = await prepareActions(context, promptedContact, parsed.messages, jobId);
  // The user has paid for the reply, so show an error instead of nothing.
  if (actions.length === 0) throw new Error(EMPTY_REPLY_ERROR);
  const hasMessages = await deliverActions(context, actions);
  if (hasMessages) await applyThoughtsAndReflection(context, turn, parsed);
  return { kind: 'replied' };
}

async function parseActions(
  { askModel, contact }: ReplyContext,
  reply: string,
  { isAsyncTurn }: ReplyTurn,
): Promise<ParsedAiResponse> {
  const parsed = await parseModelReply(reply, {
    name: contact.name,
    isAsyncTurn,
    repair: (schema) => aiFixJson(reply, store.get(configAtom), schema, askModel),
  });
  if (!parsed) throw new Error(UNREADABLE_REPLY_ERROR);
  return parsed;
}

/**
 * Removes the actions that the role may not perform, and adds data that the model cannot know, such
 * as the images of stickers.
 */
async function prepareActions(
  context: ReplyContext,
  contact: Contact,
  writtenActions: readonly ReplyAction[],
  jobId: string | undefined,
): Promise<ActionWithMessageId[]> {
  const { run, input } = context;
  const allowed = processAndCountActions(
    writtenActions.filter(({ type }) => type !== 'ban'),
    contact,
  );
  const actionsWithImages = await run.rejectIfUnwanted(addStickerImages(allowed));
  const completed = applySettings(actionsWithImages, contact, input.profile.id);
  const actions = await addCampaignRedPacket(context, contact, completed);
  return addMessageIds(actions, jobId);
}

/**
 * Adds a red packet (a gift of money) to the reply if a campaign offers one. Call this after all
 * other requests for the reply, since the red packet counts towards the daily limit even if the
 * reply is dropped.
 */
async function addCampaignRedPacket(
  { run, options }: ReplyContext,
  { id, name }: Contact,
  actions: ReplyAction[],
): Promise<ReplyAction[]> {
  const redPacketResult = await injectRedPacketAction(
    actions,
    options.redPacketActivityId,
    id,
    name || '联系人',
    'random',
    options.idempotencyKey,
  );
  // A red packet belongs to the user, so continue even if the rest of the reply is unwanted.
  const hasPacket = redPacketResult.actions.length > actions.length;
  if (!hasPacket || run.isHandedOver) run.throwIfUnwanted();
  if (redPacketResult.activityNotFound) {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return redPacketResult.actions;
}

/**
 * Stores the role's messages, applies its other actions, and shows the messages. Resolves to true
 * if the reply contains any messages. Rejects before any change if the reply has become unwanted.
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
    isImmersive ? undefined : getVoiceGuideInfo(actions, getInteractionCount(contact.id) + 1),
    chat.getLastMessageTime(recentMessages),
  ).map((message) => ({ ...message, replyToUserMessageId: run.triggerId }));
  chat.lastMessageTime = messages.at(-1)?.createdAt ?? chat.lastMessageTime;

  await storeReplyIfWanted(context, messages);
  // Do not add an `await` below this line: the reply must take effect completely or not at all.
  updateRole(contact.id, { interactionCount: getInteractionCount(contact.id) + 1 });
  createReplyEffects(contact.id).handleMessageActions(actions, contact);
  updatePendingMessages(contact.id, 'add', messages);
  deliverReply(context, messages);
  return messages.length > 0;
}

/**
 * Applies the role's thoughts and its reactions to moments, while the chat is still displaying the
 * messages.
 */
async function applyThoughtsAndReflection(
  { run, contact, input }: ReplyContext,
  { isFirstAsyncTurnToday, pendingEvents }: ReplyTurn,
  { thoughts, reflection }: ParsedAiResponse,
): Promise<void> {
  const { processThoughts, processReflection } = createReplyEffects(contact.id);
  if (thoughts.length > 0) {
    await run.rejectIfUnwanted(processThoughts(thoughts, contact, contact.momentFrequency));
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
  events: ReplyTurn['pendingEvents'],
): void {
  if (events.length === 0) return;
  markEventsProcessed(
    contactId,
    events.map((event) => getEventKey(event, userId)),
  );
}
