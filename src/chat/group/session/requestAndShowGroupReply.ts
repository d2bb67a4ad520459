import type { CompletionJobState } from '@/ai';
import type { ReplyOrder } from '../../session/replies/replyAttempts';
import { findExistingGroup } from '../records/updateGroup';
import type { GroupRound, GroupRoundRequest, GroupRoundResult } from '../rounds/types';
import { countReplyAndSaveMemories } from './countReplyAndSaveMemories';
import { createGroupReplyMessages } from './createGroupReplyMessages';
import type { GroupReplyAttempt, GroupReplyOutcome } from './GroupReplyAttempt';
import { GroupReplyPresenter } from './GroupReplyPresenter';
import { prepareGreetingRequest, prepareReplyRequest } from './prepareReplyRequest';
import { markMessagesAsApproved, type UserMessageInGroupRequest } from './refusedMessages';

interface GroupReplyOptions {
  attempt: GroupReplyAttempt;
  /** Whether the members of a new group greet each other, instead of replying to the user. */
  isGreeting: boolean;
  /** Lets the AI write the reply, and passes the reply to the callbacks of the request. */
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  order: ReplyOrder;
}

/**
 * Lets the AI write the next messages of the group's members, stores them, and shows them one by
 * one. Several replies can be written at the same time, but are shown one after another. Never
 * rejects.
 */
export async function requestAndShowGroupReply(
  options: GroupReplyOptions,
): Promise<GroupReplyOutcome> {
  const presenter = new GroupReplyPresenter(options.attempt);
  const outcome = await requestReply(options, presenter);
  presenter.finish(outcome.kind);
  return outcome;
}

async function requestReply(
  { attempt, isGreeting, runRound, order }: GroupReplyOptions,
  presenter: GroupReplyPresenter,
): Promise<GroupReplyOutcome> {
  const { groupId, chat } = attempt;
  let userMessages: UserMessageInGroupRequest[] = [];
  let { jobId } = order;
  let jobState: CompletionJobState | undefined;

  const storeReply = async ({ messages, memories }: GroupRound) => {
    markMessagesAsApproved(userMessages);
    attempt.throwIfStopped();
    const storing = presenter.store(createGroupReplyMessages(groupId, chat, messages, jobId));
    // Do not wait for `storing` first. If the app closed in the meantime, it would find the stored
    // messages after the restart, but the memories would be lost.
    if (!isGreeting) countReplyAndSaveMemories(groupId, memories);
    await storing;
    attempt.throwIfStopped();
    order.onStored();
    presenter.start();
  };

  const group = findExistingGroup(groupId);
  if (!group) return { kind: 'cancelled' };
  try {
    const prepared = isGreeting
      ? await prepareGreetingRequest(group)
      : await prepareReplyRequest(group, chat);
    attempt.throwIfStopped();
    userMessages = prepared.userMessages;
    const { status } = await runRound({
      ...prepared.input,
      schedulerKey: groupId,
      jobId,
      idempotencyKey: order.idempotencyKey,
      onJob(newState, newJobId) {
        jobState = newState;
        jobId = newJobId;
        order.onJob(newState, newJobId);
      },
      onRoundReady: storeReply,
      onSenderMessage({ sequence }) {
        attempt.throwIfStopped();
        presenter.showMessage(sequence);
      },
    });
    if (status === 'completed') return { kind: 'completed' };
    return { kind: attempt.getStopReason() ?? 'superseded' };
  } catch (error) {
    const stopReason = attempt.getStopReason();
    return stopReason ? { kind: stopReason } : { kind: 'failed', error, jobState, userMessages };
  }
}
