import { queryClient, queryKeys } from '@/core/query';
import { changeRole, configAtom, isImmersiveRoleplayEnabled, store } from '@/core/state';
import type { Contact } from '@/model';
import { injectRedPacketAction } from '../../red-packets';
import { aiFixJson } from '../../reply/aiFixJson';
import { completeActions } from '../../reply/completeActions';
import { readReply, readStory } from '../../reply/readReply';
import type { ParsedAiResponse, ReplyAction } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { blockUser } from '../blocking/blocking';
import { withMessageIds, type ChosenAction } from '../delivery/answerIds';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { createReplyEffects } from '../effects/replyEffects';
import { markFirstAsyncTurnDone } from '../limits/dailyLimits';
import { processAndCountActions } from '../limits/processAndCountActions';
import { markEventsProcessed, toProcessedKey } from '../moments/pendingMomentEvents';
import { resolveStickers } from '../stickers/replyStickers';
import type { ReplyOutcome } from '../types';
import { deliverReply, saveReply } from './deliverReply';
import type { ReplyContext } from './replyContext';
import { EMPTY_REPLY, UNREADABLE_REPLY } from './replyFailure';
import { getInteractionCount, planReplyTurn, requestReply, type ReplyTurn } from './requestReply';

/** Has the model write a reply, and carries it out. Rejects if there is no usable reply. */
export async function answerWithModel(context: ReplyContext): Promise<ReplyOutcome> {
  const { run, contact, input, isImmersive } = context;
  const turn = planReplyTurn(context);
  const { text, jobId, contact: promptedContact } = await requestReply(context, turn);
  if (!text.trim()) throw new Error(EMPTY_REPLY);
  const outcome: ReplyOutcome = { kind: 'answered', text };

  // The user has entered or left a story meanwhile, so the reply has the wrong form.
  if (isImmersiveRoleplayEnabled(contact.id) !== isImmersive) return outcome;
  if (isImmersive) {
    const content = readStory(text);
    if (!content) throw new Error(EMPTY_REPLY);
    await deliverActions(context, withMessageIds([{ type: 'text', content }], jobId));
    return outcome;
  }

  const parsed = await run.rejectIfOver(readActions(context, text, turn));
  // Roles do not answer likes, so it is enough that the prompt has mentioned them.
  const likes = turn.pendingEvents.filter(({ type }) => type === 'moment_like');
  markEvents(contact.id, input.profile.id, likes);
  if (shouldExecuteBan(parsed.messages)) {
    blockUser(contact.id);
    return outcome;
  }

  const actions = await chooseActions(context, promptedContact, parsed.messages, jobId);
  // The user has paid for the reply, and would wait in vain.
  if (actions.length === 0) throw new Error(EMPTY_REPLY);
  const hasMessages = await deliverActions(context, actions);
  if (hasMessages) await thinkAndReflect(context, turn, parsed);
  return outcome;
}

async function readActions(
  { askModel, contact }: ReplyContext,
  reply: string,
  { isAsyncTurn }: ReplyTurn,
): Promise<ParsedAiResponse> {
  const parsed = await readReply(reply, {
    name: contact.name,
    isAsyncTurn,
    repair: (schema) => aiFixJson(reply, store.get(configAtom), schema, askModel),
  });
  if (!parsed) throw new Error(UNREADABLE_REPLY);
  return parsed;
}

/** Leaves out what the role may not do, and adds what the model cannot know. */
async function chooseActions(
  context: ReplyContext,
  contact: Contact,
  written: readonly ReplyAction[],
  jobId: string | undefined,
): Promise<ChosenAction[]> {
  const { run, input } = context;
  const allowed = processAndCountActions(
    written.filter(({ type }) => type !== 'ban'),
    contact,
  );
  const pictured = await run.rejectIfOver(resolveStickers(allowed));
  const completed = completeActions(pictured, contact, input.profile.id);
  const actions = await addRedPacket(context, contact, completed);
  return withMessageIds(actions, jobId);
}

/** Requests a red packet last: it counts towards the daily limit, even if nobody sees it. */
async function addRedPacket(
  { run, options }: ReplyContext,
  { id, name }: Contact,
  actions: ReplyAction[],
): Promise<ReplyAction[]> {
  const injected = await injectRedPacketAction(
    actions,
    options.redPacketActivityId,
    id,
    name || '联系人',
    'random',
    options.idempotencyKey,
  );
  // The user keeps a red packet, even if nobody wants the rest of the reply any more.
  const hasPacket = injected.actions.length > actions.length;
  if (!hasPacket || run.isHandedOver) run.throwIfOver();
  if (injected.activityNotFound) {
    void queryClient.invalidateQueries({ queryKey: [queryKeys.redPacketActivity] });
  }
  return injected.actions;
}

/** Stores, applies and shows the role's actions. Resolves to whether there are any messages. */
async function deliverActions(context: ReplyContext, actions: ChosenAction[]): Promise<boolean> {
  const { run, contact, window, isImmersive } = context;
  const { chat } = run;
  const messages = transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    actions,
    isImmersive ? undefined : getVoiceGuideInfo(actions, getInteractionCount(contact.id) + 1),
    chat.getLastTime(window),
  ).map((message) => ({ ...message, replyToUserMessageId: run.triggerId }));
  chat.lastTime = messages.at(-1)?.createdAt ?? chat.lastTime;

  await saveReply(context, messages);
  changeRole(contact.id, { interactionCount: getInteractionCount(contact.id) + 1 });
  createReplyEffects(contact.id).handleMessageActions(actions, contact);
  updatePendingMessages(contact.id, 'add', messages);
  deliverReply(context, messages);
  return messages.length > 0;
}

/** Stores the role's thoughts and its reactions to moments, while its messages are appearing. */
async function thinkAndReflect(
  { run, contact, input }: ReplyContext,
  { isFirstAsyncTurnToday, pendingEvents }: ReplyTurn,
  { thoughts, reflection }: ParsedAiResponse,
): Promise<void> {
  const { processThoughts, processReflection } = createReplyEffects(contact.id);
  if (thoughts.length > 0) {
    await run.rejectIfOver(processThoughts(thoughts, contact, contact.momentFrequency));
    if (isFirstAsyncTurnToday) markFirstAsyncTurnDone(contact.id);
  }
  if (reflection.length > 0) {
    processReflection(reflection, contact.id);
    markEvents(contact.id, input.profile.id, pendingEvents);
  }
}

/** Keeps events out of the role's later prompts. */
function markEvents(contactId: string, userId: string, events: ReplyTurn['pendingEvents']): void {
  if (events.length === 0) return;
  markEventsProcessed(
    contactId,
    events.map((event) => toProcessedKey(event, userId)),
  );
}
