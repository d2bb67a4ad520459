import { logger } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { appendGroupMemories, syncGroupMemoriesToContacts, type GroupMemory } from '../memories';
import { changeGroup, getExistingGroup } from '../records/changeGroup';
import type { GroupRoundRequest, GroupRoundResult, ReadyRound } from '../rounds/types';
import type { RoundAttempt } from './RoundAttempt';
import type { OwedGroupReply } from './OwedGroupReply';
import type { RoundDelivery } from './RoundDelivery';
import { readGreetingInput, readReplyInput, type RoundRequestInput } from './roundInput';

/** "reply": the members reply to the user. "greeting": the members of a new group speak first. */
export type RoundPurpose = 'reply' | 'greeting';

interface RoundOptions {
  run: RoundAttempt;
  delivery: RoundDelivery;
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  purpose: RoundPurpose;
  /**
   * The reply to fetch. Undefined if another round is already fetching the reply to the same
   * message.
   */
  owedReply?: OwedGroupReply;
  /** Called with the ids of the user's messages as soon as the AI has replied to them. */
  onReplied: (messageIds: string[]) => void;
}

/** How a round has ended. */
export type RoundOutcome =
  /** All messages of the members were shown. */
  | { kind: 'completed' }
  /**
   * The round is no longer wanted, because another screen has started a round or the chat was
   * cleared.
   */
  | { kind: 'cancelled' }
  /** `askedIds` are the ids of the user's messages to which the members should have replied. */
  | { kind: 'failed'; error: unknown; askedIds: string[] };

/**
 * Runs one round, in which the AI writes the next messages of the group's members. Never rejects.
 * The steps are:
 * 1. Read the messages and members for the request.
 * 2. Let the AI write the round, while earlier rounds may still be shown.
 * 3. Store all messages (`storeRound`), so that the paid reply survives a crash.
 * 4. Show them one by one.
 */
export async function requestAndShowRound(input: RoundOptions): Promise<RoundOutcome> {
  const { run, delivery, runRound, purpose, owedReply } = input;
  const group = getExistingGroup(run.groupId);
  if (!group) return { kind: 'cancelled' };

  let requestInput: RoundRequestInput;
  try {
    requestInput =
      purpose === 'greeting'
        ? await readGreetingInput(group)
        : await readReplyInput(run.chat, group);
  } catch (error) {
    return toOutcomeOfError(run, error, []);
  }
  if (run.isOver) return { kind: 'cancelled' };

  const { askedIds, ...roundInput } = requestInput;
  try {
    const { status } = await runRound({
      ...roundInput,
      schedulerKey: run.groupId,
      jobId: owedReply?.jobId,
      idempotencyKey: owedReply?.idempotencyKey,
      onJob: owedReply?.onJob,
      onRoundReady: (round, signal) => storeRound(input, askedIds, round, signal),
      onSenderMessage: delivery.showNext,
    });
    return { kind: status === 'aborted' ? 'cancelled' : 'completed' };
  } catch (error) {
    return toOutcomeOfError(run, error, askedIds);
  }
}

/** If the round is no longer wanted, its error does not count as a failure. */
const toOutcomeOfError = (run: RoundAttempt, error: unknown, askedIds: string[]): RoundOutcome =>
  run.isOver ? { kind: 'cancelled' } : { kind: 'failed', error, askedIds };

/**
 * Stores the messages and memories of a round, and then allows the messages to be shown. The user
 * never pays twice: if the app closes before `delivery.store` is called, the next start waits for
 * the same AI job. If the app closes later, the next start finds the stored messages by their ids.
 *
 * Rejects if the round is no longer wanted. `signal` is aborted if only this round was cancelled,
 * for example by a round on another screen. `run.throwIfOver` covers everything that ends the whole
 * chat, such as a sign-out.
 */
async function storeRound(
  { run, delivery, purpose, owedReply, onReplied }: RoundOptions,
  askedIds: string[],
  { messages, memories, jobId }: ReadyRound,
  signal: AbortSignal,
): Promise<void> {
  // The AI has replied, so moderation has accepted the user's messages. If a later message is
  // refused, these messages must not be deleted with it.
  onReplied(askedIds);
  run.throwIfOver();

  // The messages survive a crash as soon as `store` has returned its promise.
  const storing = delivery.store(messages, jobId);
  // Record the memories before the next `await`, in case the app closes. Record them even if the
  // messages cannot be stored, since the screen still shows the messages.
  if (purpose === 'reply') recordCompletedRound(run.groupId, memories);
  await storing;
  throwIfAborted(signal);
  run.throwIfOver();

  delivery.start();
  // The reply is stored, so remove the record of the owed reply.
  owedReply?.settle();
}

/**
 * Counts a completed round, and stores what the members should remember from it. In the background,
 * copies these memories to the roles, which also use them in 1:1 chats.
 */
function recordCompletedRound(groupId: string, memories: GroupMemory[]): void {
  changeGroup(groupId, ({ interactionCount = 0 }) => ({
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
