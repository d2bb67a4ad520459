import { logger } from '@/core/diagnostics';
import { throwIfAborted } from '@/core/events';
import { appendGroupMemories, syncGroupMemoriesToContacts, type GroupMemory } from '../memories';
import { changeGroup } from '../records/changeGroup';
import type { GroupRoundRequest, GroupRoundResult, ReadyRound } from '../rounds/types';
import type { GroupRun } from './GroupRun';
import type { OwedGroupReply } from './OwedGroupReply';
import { getOpenGroup, readGreeting, readQuestion, type RoundQuestion } from './roundQuestion';
import type { RoundDelivery } from './RoundDelivery';

/** In a "greeting", the members of a new group speak first, without a message of the user. */
export type RoundPurpose = 'reply' | 'greeting';

interface RoundInput {
  run: GroupRun;
  delivery: RoundDelivery;
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  purpose: RoundPurpose;
  /** Absent if another round is already fetching the reply to the same message. */
  owedReply?: OwedGroupReply;
  /** Called with the ids of the user's messages as soon as their reply is written. */
  onReplied: (messageIds: string[]) => void;
}

/** How a round has ended. */
export type RoundOutcome =
  /** The members have said everything. */
  | { kind: 'completed' }
  /** The round is no longer wanted, because a newer screen has begun one or the chat has ended. */
  | { kind: 'cancelled' }
  /** `askedIds` are the user's messages that the members were to answer. */
  | { kind: 'failed'; error: unknown; askedIds: string[] };

/** Has the members of a group speak, and stores and shows what they say. Never rejects. */
export async function playRound(input: RoundInput): Promise<RoundOutcome> {
  const { run, delivery, runRound, purpose, owedReply } = input;
  const group = getOpenGroup(run.groupId);
  if (!group) return { kind: 'cancelled' };

  let question: RoundQuestion;
  try {
    question =
      purpose === 'greeting' ? await readGreeting(group) : await readQuestion(run.chat, group);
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

/** Stores what the members are about to say. Rejects if the round is no longer wanted. */
async function storeRound(
  { run, delivery, purpose, owedReply, onReplied }: RoundInput,
  askedIds: string[],
  { messages, memories, jobId }: ReadyRound,
  signal: AbortSignal,
): Promise<void> {
  onReplied(askedIds);
  run.throwIfOver();
  const storing = delivery.store(messages, jobId);
  // The messages are in the offline queue now, so a restart shows them. Record what belongs to them
  // at once, in case the app is closed.
  if (purpose === 'reply') recordRound(run.groupId, memories);
  await storing;
  throwIfAborted(signal);
  run.throwIfOver();
  delivery.start();
  owedReply?.settle();
}

/** Counts a completed round, and stores what the members should remember of it. */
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
