import { logger } from '@/core/diagnostics';
import { appendGroupMemories, syncGroupMemoriesToContacts } from '../memories';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import type { GeneratedGroupReply, GroupReplyRequest, GroupReplyResult } from '../rounds/types';
import type { PendingGroupReply } from './PendingGroupReply';
import type {
  GroupReplyAttempt,
  GroupReplyOutcome,
  UserMessageInGroupRequest,
} from './GroupReplyAttempt';
import { prepareAiInputForGroupReply, prepareAiInputForMutualGreetings } from './prepareRound';
import { GroupReplyPresenter } from './GroupReplyPresenter';

/** "reply": the members reply to the user. "greeting": the members of a new group speak first. */
export type GroupReplyPurpose = 'reply' | 'greeting';

interface GroupReplyOptions {
  attempt: GroupReplyAttempt;
  runRound: (request: GroupReplyRequest) => Promise<GroupReplyResult>;
  purpose: GroupReplyPurpose;
  /**
   * The stored record of the reply that the user is waiting for. Undefined if there is no such
   * reply, or if another request is already fetching the same reply.
   */
  pendingReply?: PendingGroupReply;
  /**
   * Called when the AI has written the reply and all earlier rounds have ended, even if the reply
   * is never shown. Moderation has then approved `questions`, the user's messages in the request,
   * because the AI only replies to approved messages.
   */
  onApproved: (questions: UserMessageInGroupRequest[]) => void;
}

/**
 * Runs one round, in which the AI writes the next messages of the group's members. Never rejects.
 * The steps are:
 * 1. Read the messages and members for the request.
 * 2. Let the AI write the round (`runRound`), while earlier rounds may still be shown.
 * 3. Store all messages (`onRoundReady`), so that the paid reply survives a crash.
 * 4. Show the messages one by one (`onSenderMessage`).
 */
export async function requestAndShowGroupReply({
  attempt,
  runRound,
  purpose,
  pendingReply,
  onApproved,
}: GroupReplyOptions): Promise<GroupReplyOutcome> {
  const { groupId, chat } = attempt;
  const group = findExistingGroup(groupId);
  if (!group) return getCancelledOutcome(attempt);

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
      jobId: pendingReply?.jobId,
      idempotencyKey: pendingReply?.idempotencyKey,
      onJob: (state, jobId) => pendingReply?.recordJob(state, jobId),
      onRoundReady: async ({ messages, memories, jobId }, signal) => {
        onApproved(questions);
        attempt.throwIfStopped(signal);
        // `store` saves the messages in a queue on this device before it returns the promise. After
        // a crash, the app finds them, and does not request and pay for the round again.
        const storing = presenter.store(messages, jobId);
        // Store the memories before the `await`, because the app may be closed in the meantime.
        if (purpose === 'reply') incrementReplyCountAndSaveMemories(groupId, memories);
        await storing;
        attempt.throwIfStopped(signal);
        presenter.start();
        pendingReply?.markAsStored();
      },
      onSenderMessage: (message) => presenter.showMessage(message),
    });
    return status === 'aborted' ? getCancelledOutcome(attempt) : { kind: 'completed' };
  } catch (error) {
    // If the attempt had to stop, for example because of a sign-out, its error is not a failure.
    return attempt.getState() === 'active'
      ? { kind: 'failed', error, questions }
      : getCancelledOutcome(attempt);
  } finally {
    presenter.finish();
  }
}

const getCancelledOutcome = (attempt: GroupReplyAttempt): GroupReplyOutcome => ({
  kind: attempt.getState() === 'handedOver' ? 'handedOver' : 'cancelled',
});

/**
 * Counts a reply of the group, and stores the memories that belong to the reply. Also copies the
 * memories to the roles, which can then use them in 1:1 chats.
 */
function incrementReplyCountAndSaveMemories(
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
