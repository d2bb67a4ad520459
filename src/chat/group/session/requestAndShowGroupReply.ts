import { logger } from '@/core/diagnostics';
import { appendGroupMemories, syncGroupMemoriesToContacts, type GroupMemory } from '../memories';
import { findExistingGroup, updateGroup } from '../records/updateGroup';
import type { GeneratedGroupReply, GroupReplyRequest, GroupReplyResult } from '../rounds/types';
import type { PendingGroupReply } from './PendingGroupReply';
import type { GroupReplyAttempt } from './GroupReplyAttempt';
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
  /** Called with the ids of the user's messages as soon as the AI has replied to them. */
  onReplied: (messageIds: string[]) => void;
}

export type GroupReplyOutcome =
  /** All messages of the members were shown. */
  | { kind: 'completed' }
  /**
   * The request was cancelled, for example because the chat was cleared or another screen of the
   * group has requested a new reply.
   */
  | { kind: 'cancelled' }
  /** `askedIds` are the ids of the user's messages to which the group should have replied. */
  | { kind: 'failed'; error: unknown; askedIds: string[] };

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
  onReplied,
}: GroupReplyOptions): Promise<GroupReplyOutcome> {
  const group = findExistingGroup(attempt.groupId);
  if (!group) return { kind: 'cancelled' };

  const delivery = new GroupReplyPresenter(attempt);
  let askedIds: string[] = [];
  try {
    const content =
      purpose === 'greeting'
        ? await prepareAiInputForMutualGreetings(group)
        : await prepareAiInputForGroupReply(attempt.chat, group);
    attempt.throwIfOver();
    askedIds = content.unansweredMessageIds;
    const { status } = await runRound({
      ...content.input,
      schedulerKey: attempt.groupId,
      jobId: pendingReply?.jobId,
      idempotencyKey: pendingReply?.idempotencyKey,
      onJob: pendingReply?.onJob,
      onRoundReady: async (round, signal) => {
        onReplied(content.unansweredMessageIds);
        attempt.throwIfOver(signal);
        await storeGroupReply(round, { delivery, purpose, groupId: attempt.groupId });
        attempt.throwIfOver(signal);
        delivery.start();
        pendingReply?.removeRecord();
      },
      onSenderMessage: delivery.showNext,
    });
    return { kind: status === 'aborted' ? 'cancelled' : 'completed' };
  } catch (error) {
    // If the round was cancelled, for example by a sign-out, its error is not a failure.
    return attempt.isOver ? { kind: 'cancelled' } : { kind: 'failed', error, askedIds };
  } finally {
    // `finish` shows or deletes the messages that are still hidden, so call it even after an error.
    delivery.finish();
  }
}

/**
 * Stores the messages and memories of a round. After a crash, the app finds the stored messages,
 * and does not request and pay for the round again.
 */
async function storeGroupReply(
  { messages, memories, jobId }: GeneratedGroupReply,
  target: { delivery: GroupReplyPresenter; purpose: GroupReplyPurpose; groupId: string },
): Promise<void> {
  // `store` saves the messages in a queue on this device before it returns the promise. So a crash
  // cannot lose the messages, even while they are still being written to the database.
  const storing = target.delivery.store(messages, jobId);
  // Store the memories before the `await`, because the app may be closed while the messages are being
  // stored.
  if (target.purpose === 'reply') incrementReplyCountAndSaveMemories(target.groupId, memories);
  await storing;
}

/**
 * Counts a reply of the group, and stores the memories that belong to the reply. Also copies the
 * memories to the roles, which can then use them in 1:1 chats.
 */
function incrementReplyCountAndSaveMemories(groupId: string, memories: GroupMemory[]): void {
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
