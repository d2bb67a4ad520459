import { useState } from 'react';
import type { GroupMember } from '@/model';
import { createId } from '@/platform/ids';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { GroupDirectorOutput } from '../director';
import { GroupRoundQueue } from './GroupRoundQueue';
import { runGroupRound } from './runGroupRound';
import { speak } from './speak';
import type { GroupRoundMessage, GroupRoundRequest, GroupRoundResult } from './types';

interface GroupAIScheduler {
  /**
   * Lets the AI write a round. When all earlier rounds of this screen have ended, passes the messages
   * to the callbacks of the request. Resolves to "aborted" if the round is cancelled, and rejects if
   * it fails.
   */
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  /** Cancels all rounds that this screen has requested. */
  cancelCurrent: () => void;
}

/** Requests and cancels rounds in a group. The rounds continue when the screen closes. */
export function useGroupAIScheduler(onBusyChange?: (isBusy: boolean) => void): GroupAIScheduler {
  const { reportBusy } = useStableCallbacks({
    reportBusy: (isBusy: boolean) => onBusyChange?.(isBusy),
  });
  // Use `useState` instead of `useMemo`, because React may discard memoized values. The queue with
  // the running rounds would then be lost.
  const [scheduler] = useState((): GroupAIScheduler => {
    const queue = new GroupRoundQueue(reportBusy);
    return {
      runRound: (request) => runRoundInQueue(queue, request),
      cancelCurrent: () => queue.cancel(),
    };
  });
  return scheduler;
}

async function runRoundInQueue(
  queue: GroupRoundQueue,
  request: GroupRoundRequest,
): Promise<GroupRoundResult> {
  // The queue cancels rounds that other screens have started for the same group. Without a group,
  // use a new id, so that nothing is cancelled.
  const groupId = request.schedulerKey ?? createId();
  const status = await queue.run(groupId, async ({ signal, waitForEarlierRounds }) => {
    const output = await runGroupRound({ ...request, signal });
    await waitForEarlierRounds();
    const turns = createMessagesOfTurns(output.turns, request.members);
    await request.onRoundReady?.({ ...output, messages: turns.flat() }, signal);
    await speak(turns, signal, request.onSenderMessage);
  });
  return { status };
}

/** Creates a message for each sentence. Returns a list of messages for each turn. */
function createMessagesOfTurns(
  turns: GroupDirectorOutput['turns'],
  members: readonly GroupMember[],
): GroupRoundMessage[][] {
  const messagesOfTurns: GroupRoundMessage[][] = [];
  let sequence = 0;
  for (const { speakerId, sentences } of turns) {
    const member = members.find(({ roleId }) => roleId === speakerId);
    if (!member) continue;
    const sender = { senderId: speakerId, senderName: member.name, senderAvatar: member.avatar };
    const messages: GroupRoundMessage[] = [];
    for (const sentence of sentences) {
      messages.push({ ...sender, sentence, sequence });
      sequence += 1;
    }
    messagesOfTurns.push(messages);
  }
  return messagesOfTurns;
}
