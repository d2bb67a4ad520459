import { changeRole, configAtom, isImmersiveRoleplayEnabled, store } from '@/core/state';
import { toJobError } from '../../jobs/jobErrors';
import { aiFixJson } from '../../reply/aiFixJson';
import { readReply, readStory } from '../../reply/readReply';
import type { ParsedAiResponse } from '../../reply/replyAction';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { blockUser, runUnblockDecision } from '../blocking/blocking';
import { hasPendingRecognition } from '../chatTurn';
import { withMessageIds, type ChosenAction } from '../delivery/answerIds';
import { updatePendingMessages } from '../delivery/updatePendingMessages';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { createReplyEffects } from '../effects/replyEffects';
import { decideTransfers } from '../transfers/decideTransfers';
import type { GenerateOptions, ReplyInput } from '../types';
import { getChatReplies } from './ChatReplies';
import { chooseActions } from './chooseActions';
import { deliverReply } from './deliverReply';
import { handleFailure } from './handleFailure';
import { noteReadEvents, thinkAndReflect } from './reflect';
import { EMPTY_REPLY, UNREADABLE_REPLY } from './replyFailure';
import { ReplyRun } from './ReplyRun';
import { requestReply } from './requestReply';
import { getInteractionCount, planReplyTurn, type ReplyTurn } from './turn';

/**
 * Has a role answer its chat: the one call from which messages and everything else that a reply
 * brings about come, with or without a screen. Every failure ends in words for the user.
 */
export async function generateReply(
  input: ReplyInput,
  options: GenerateOptions = {},
): Promise<string | undefined> {
  const { contact } = input;
  if (!contact) return undefined;
  const chat = getChatReplies(contact.id);
  const mustWait = store.get(configAtom).replyMode === 'wait' && !options.bypassConcurrentGuard;
  if (chat.isAnswering && mustWait) return undefined;

  const run = new ReplyRun(chat, contact, input, options);
  chat.start(run);
  try {
    return await answer(run);
  } catch (error) {
    await handleFailure(run, error instanceof Error ? error : toJobError(error));
    return undefined;
  }
}

async function answer(run: ReplyRun): Promise<string | undefined> {
  await run.readChat();
  if (hasPendingRecognition(run.window)) {
    // The role is asked again once the image or the recording is understood.
    run.finish();
    run.options.onPutOff?.();
    return undefined;
  }
  if (run.contact.blocked) {
    await deliverReply(run, await runUnblockDecision(run));
    return undefined;
  }
  if (!run.options.skipTransferDecision && (await run.during(decideTransfers(run)))) {
    run.finish();
    return undefined;
  }
  return answerWithModel(run);
}

async function answerWithModel(run: ReplyRun): Promise<string> {
  const { contact } = run;
  const turn = planReplyTurn(run);
  const { reply, contact: prompted } = await requestReply(run, turn);
  if (!reply.trim()) throw new Error(EMPTY_REPLY);
  if (isImmersiveRoleplayEnabled(contact.id) !== run.isImmersive) {
    // It is written in the form that the user has just left.
    run.finish();
    return reply;
  }
  if (run.isImmersive) {
    const content = readStory(reply);
    if (!content) throw new Error(EMPTY_REPLY);
    await deliverActions(run, withMessageIds([{ type: 'text', content }], run.jobId));
    return reply;
  }

  const parsed = await run.during(readActions(run, reply, turn));
  noteReadEvents(run, turn);
  if (shouldExecuteBan(parsed.messages)) {
    blockUser(run);
    run.finish();
    return reply;
  }
  const actions = await chooseActions(run, prompted, parsed.messages);
  // The user has paid for it, and would wait in vain.
  if (actions.length === 0) throw new Error(EMPTY_REPLY);
  if (await deliverActions(run, actions)) await thinkAndReflect(run, turn, parsed);
  return reply;
}

async function readActions(
  { askModel, contact }: ReplyRun,
  reply: string,
  { isAsyncTurn }: ReplyTurn,
): Promise<ParsedAiResponse> {
  const parsed = await readReply(reply, {
    name: contact.name,
    isAsyncTurn,
    repair: (shape) => aiFixJson(reply, store.get(configAtom), shape, askModel),
  });
  if (!parsed) throw new Error(UNREADABLE_REPLY);
  return parsed;
}

/** Has the role do all that it chose to. Answers whether any of it shows in the chat. */
async function deliverActions(run: ReplyRun, actions: ChosenAction[]): Promise<boolean> {
  const { chat, contact, triggerId, isImmersive } = run;
  const messages = transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    actions,
    isImmersive ? undefined : getVoiceGuideInfo(actions, getInteractionCount(contact.id) + 1),
    run.lastTime,
  ).map((message) => ({ ...message, replyToUserMessageId: triggerId }));
  chat.lastTime = messages.at(-1)?.createdAt ?? chat.lastTime;
  await deliverReply(run, messages, () => {
    changeRole(contact.id, { interactionCount: getInteractionCount(contact.id) + 1 });
    createReplyEffects(contact.id).handleMessageActions(actions, contact);
    updatePendingMessages(contact.id, 'add', messages);
  });
  return messages.length > 0;
}
