import { configAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';
import { filterPendingTransferMessages } from '../../behaviours/pendingMessages';
import { toJobError } from '../../jobs/jobErrors';
import { shouldExecuteBan } from '../../reply/replyBehaviours';
import { transformActionsForUiMessages } from '../../reply/uiMessages';
import { blockUser, reconsiderBlock } from '../blocking/blocking';
import { hasPendingRecognition } from '../chatTurn';
import { getVoiceGuideInfo } from '../delivery/voiceGuide';
import { markFirstAsyncTurnDone } from '../limits/dailyLimits';
import type { GenerateOptions, ReplyInput } from '../types';
import { getChatReplies } from './ChatReplies';
import { chooseActions } from './chooseActions';
import { deliverReply } from './deliverReply';
import { handleFailure } from './handleFailure';
import { readReply } from './readReply';
import { EMPTY_REPLY } from './replyFailure';
import { ReplyRun } from './ReplyRun';
import { requestReply } from './requestReply';
import { getInteractionCount, planReplyTurn } from './turn';

/** Has the role answer its chat. Every failure ends in words for the user. */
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
  chat.start(run.id);
  try {
    return await answer(run);
  } catch (error) {
    await handleFailure(run, error instanceof Error ? error : toJobError(error));
    return undefined;
  }
}

async function answer(run: ReplyRun): Promise<string | undefined> {
  const { chat, contact, window, input } = run;
  if (hasPendingRecognition(window)) {
    // The role is asked again once the image or the recording is understood.
    run.finish();
    return undefined;
  }
  if (contact.blocked) {
    await deliverReply(run, await reconsiderBlock(run));
    return undefined;
  }

  const turn = planReplyTurn(contact.id, window);
  const { reply, contact: prompted } = await requestReply(run, turn);
  input.callbacks.refetchAssets();
  if (!reply) throw new Error(EMPTY_REPLY);
  const { messages: written, thoughts, reflection } = await readReply(run, reply, turn.isAsyncTurn);
  if (shouldExecuteBan(written)) {
    blockUser(run);
    run.finish();
    return reply;
  }

  const actions = await chooseActions(run, prompted, written);
  const count = getInteractionCount(contact.id) + 1;
  input.callbacks.updateContact('interactionCount', count, contact.id);
  input.callbacks.handleMessageActions(actions, contact);
  const messages = transformActionsForUiMessages(
    contact.blockedByUser ?? false,
    actions,
    getVoiceGuideInfo(actions, count),
    Math.max(chat.lastTime, window.at(-1)?.createdAt ?? 0),
  );
  chat.lastTime = messages.at(-1)?.createdAt ?? chat.lastTime;
  addPendingTransfers(input, messages);
  await deliverReply(run, messages);
  if (messages.length === 0) return reply;

  if (thoughts.length > 0) {
    await run.during(input.processThoughts(thoughts, contact, contact.momentFrequency));
    if (turn.isFirstAsyncTurnToday) markFirstAsyncTurnDone(contact.id);
  }
  if (reflection.length > 0) input.processReflection(reflection, contact.id);
  return reply;
}

function addPendingTransfers(input: ReplyInput, messages: LocalMessage[]): void {
  const pending = filterPendingTransferMessages(messages);
  if (pending.length === 0) return;
  input.updateContactPendingTransfers({ type: 'add', addPendingTransferMessages: pending });
}
