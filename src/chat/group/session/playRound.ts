import { logger } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { appendGroupMemories, syncGroupMemoriesToContacts, type GroupMemory } from '../memories';
import { changeGroup } from '../records/changeGroup';
import type { GroupRoundRequest, GroupRoundResult, ReadyRound } from '../rounds/types';
import type { GroupRun } from './GroupRun';
import type { OwedGroupReply } from './OwedGroupReply';
import {
  getOpenGroup,
  readGreetingQuestion,
  readReplyQuestion,
  type RoundQuestion,
} from './roundQuestion';
import type { RoundDelivery } from './RoundDelivery';

/** "reply": the members reply to the user. "greeting": the members of a new group speak first. */
export type RoundPurpose = 'reply' | 'greeting';

interface RoundInput {
  run: GroupRun;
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
   * The round is no longer wanted, because another screen has started one or the chat was cleared.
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
export async function playRound(input: RoundInput): Promise<RoundOutcome> {
  const { run, delivery, runRound, purpose, owedReply } = input;
  const group = getOpenGroup(run.groupId);
  if (!group) return { kind: 'cancelled' };

  let question: RoundQuestion;
  try {
    question =
      purpose === 'greeting'
        ? await readGreetingQuestion(group)
        : await readReplyQuestion(run.chat, group);
  } catch (error) {
    return run.isOver ? { kind: 'cancelled' } : { kind: 'failed', error, askedIds: [] };
  }
  if (run.isOver) return { kind: 'cancelled' };

  const { askedIds, ...roundInput } = question;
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
    return run.isOver ? { kind: 'cancelled' } : { kind: 'failed', error, askedIds };
  }
}

/**
 * Stores the messages and memories of a round before the first message is shown. Rejects if the
 * round is no longer wanted.
 */
async function storeRound(
  { run, delivery, purpose, owedReply, onReplied }: RoundInput,
  askedIds: string[],
  { messages, memories, jobId }: ReadyRound,
  signal: AbortSignal,
): Promise<void> {
  onReplied(askedIds);
  run.throwIfOver();
  const storing = delivery.store(messages, jobId);
  // The messages survive a restart from now on. Record their memories before the next `await`, in
  // case the app is closed. Do this even if the messages cannot be stored, since they are then
  // still shown.
  if (purpose === 'reply') recordRound(run.groupId, memories);
  await storing;
  throwIfAborted(signal);
  run.throwIfOver();
  delivery.start();
  owedReply?.settle();
}

/**
 * Counts a completed round, and stores what the members should remember from it. The memories are
 * copied to the roles in the background.
 */
function recordRound(groupId: string, memories: GroupMemory[]): void {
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
