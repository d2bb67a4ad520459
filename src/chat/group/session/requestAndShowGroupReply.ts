import { logger } from '@/core/diagnostics';
import { appendGroupMemories, syncGroupMemoriesToContacts } from '../memories';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import type { GeneratedGroupReply, GroupReplyRequest, GroupReplyResult } from '../rounds/types';
import { createGroupReplyMessages } from './createGroupReplyMessages';
import type { GroupReplyOrder } from './fetchPendingGroupReply';
import type { GroupReplyAttempt, GroupReplyOutcome } from './GroupReplyAttempt';
import { GroupReplyPresenter } from './GroupReplyPresenter';
import { prepareAiInputForGroupReply, prepareAiInputForMutualGreetings } from './prepareRound';
import { markMessagesAsApproved, type UserMessageInGroupRequest } from './refusedMessages';

interface GroupReplyOptions {
  attempt: GroupReplyAttempt;
  /** "reply": the members reply to the user. "greeting": the members of a new group speak first. */
  purpose: 'reply' | 'greeting';
  /** Lets the AI write the reply, and passes the reply to the callbacks of the request. */
  runRound: (request: GroupReplyRequest) => Promise<GroupReplyResult>;
  /**
   * Ensures that the user pays only once, even if the app requests the reply again after a restart.
   * Undefined if the app must not request the reply again.
   */
  order?: GroupReplyOrder;
}

/**
 * Lets the AI write the next messages of the group's members, stores them, and shows them one by
 * one. Several replies can be written at the same time, but are shown one after another. Never
 * rejects.
 */
export async function requestAndShowGroupReply({
  attempt,
  purpose,
  runRound,
  order,
}: GroupReplyOptions): Promise<GroupReplyOutcome> {
  const { groupId, chat } = attempt;
  const group = findExistingGroup(groupId);
  if (!group) return getStoppedOutcome(attempt);

  const presenter = new GroupReplyPresenter(attempt);
  let questions: UserMessageInGroupRequest[] = [];
  try {
    const prepared =
      purpose === 'greeting'
        ? await prepareAiInputForMutualGreetings(group)
        : await prepareAiInputForGroupReply(chat, group);
    attempt.throwIfStopped();
    questions = prepared.questions;
    const { status } = await runRound({
      ...prepared.input,
      schedulerKey: groupId,
      jobId: order?.jobId,
      idempotencyKey: order?.idempotencyKey,
      onJob: order?.onJob,
      async onRoundReady(reply, signal) {
        markMessagesAsApproved(questions);
        attempt.throwIfStopped(signal);
        const storing = presenter.store(createGroupReplyMessages(groupId, chat, reply));
        // Do not wait for `storing` first. If the app closed in the meantime, it would find the
        // stored messages after the restart, but the memories would be lost.
        if (purpose === 'reply') countReplyAndSaveMemories(groupId, reply.memories);
        await storing;
        attempt.throwIfStopped(signal);
        order?.onStored();
        presenter.start();
      },
      onSenderMessage({ sequence }) {
        attempt.throwIfStopped();
        presenter.showMessage(sequence);
      },
    });
    return status === 'aborted' ? getStoppedOutcome(attempt) : { kind: 'completed' };
  } catch (error) {
    // If the attempt had to stop, for example because of a sign-out, its error is not a failure.
    return attempt.getState() === 'active'
      ? { kind: 'failed', error, questions }
      : getStoppedOutcome(attempt);
  } finally {
    presenter.finish();
  }
}

/**
 * Returns why the attempt was stopped. The state is still "active" if only the request was
 * cancelled, because another screen of the group has requested a new reply.
 */
function getStoppedOutcome(attempt: GroupReplyAttempt): GroupReplyOutcome {
  const state = attempt.getState();
  return { kind: state === 'active' ? 'cancelled' : state };
}

/**
 * Saves a reply's memories in the group and in its roles, which can use them in 1:1 chats. Also
 * counts the reply: the app uses the count to request memories only with every few replies.
 */
function countReplyAndSaveMemories(
  groupId: string,
  memories: GeneratedGroupReply['memories'],
): void {
  updateGroup(groupId, ({ interactionCount = 0 }) => ({
    interactionCount: interactionCount + 1,
  }));
  if (memories.length === 0) return;
  appendGroupMemories(
    groupId,
    memories.map(({ content }) => content),
  );
  syncGroupMemoriesToContacts(memories).catch((error: unknown) =>
    logger.warning('[group] sync contact memories failed', error),
  );
}
