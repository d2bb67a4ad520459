import { useState } from 'react';
import type { GroupMember } from '@/model';
import { createId } from '@/platform/ids';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { GroupDirectorOutput } from '../director';
import { GroupReplyQueue } from './GroupReplyQueue';
import { runGroupRound } from './runGroupRound';
import { speak } from './speak';
import type { GroupReplyRequest, GroupReplyResult, GroupRoundMessage } from './types';

interface GroupAIScheduler {
  /**
   * Requests a round from the AI, and passes its messages to the callbacks of the request. Resolves
   * to "aborted" if the round is cancelled, and rejects if it fails.
   */
  runRound: (request: GroupReplyRequest) => Promise<GroupReplyResult>;
  /** Cancels all group replies that this screen has requested. */
  cancelCurrent: () => void;
}

/**
 * Requests and cancels the members' replies in a group. The replies continue when the screen
 * closes.
 */
export function useGroupAIScheduler(onBusyChange?: (isBusy: boolean) => void): GroupAIScheduler {
  const { reportBusy } = useStableCallbacks({
    reportBusy: (isBusy: boolean) => onBusyChange?.(isBusy),
  });
  // Use `useState` instead of `useMemo`, because React may discard memoized values. The queue with
  // the running rounds would then be lost.
  const [scheduler] = useState((): GroupAIScheduler => {
    const queue = new GroupReplyQueue(reportBusy);
    return {
      runRound: (request) => requestAndDeliverRound(queue, request),
      cancelCurrent: () => queue.cancel(),
    };
  });
  return scheduler;
}

/**
 * Lets the AI write the next messages of the group's members (a "round"). When all earlier rounds
 * in the queue have ended, passes the messages to the callbacks of `request`.
 */
async function requestAndDeliverRound(
  queue: GroupReplyQueue,
  request: GroupReplyRequest,
): Promise<GroupReplyResult> {
  const { schedulerKey, members, onRoundReady, onSenderMessage } = request;
  // The queue cancels rounds that other screens have started for the same group. Without a group,
  // use a new id, so that nothing is cancelled.
  const groupId = schedulerKey ?? createId();
  const status = await queue.run(groupId, async ({ signal, waitForEarlierRounds }) => {
    const output = await runGroupRound({ ...request, signal });
    await waitForEarlierRounds();
    const turns = addSenders(output.turns, members);
    await onRoundReady?.({ ...output, messages: turns.flat() }, signal);
    await speak(turns, signal, onSenderMessage);
  });
  return { status };
}

/** Converts the sentences of each turn to messages, and adds the member who says them. */
function addSenders(
  turns: GroupDirectorOutput['turns'],
  members: readonly GroupMember[],
): GroupRoundMessage[][] {
  let sequence = 0;
  return turns.flatMap(({ speakerId, sentences }) => {
    // All speakers are members, because `runGroupRound` omits the turns of other speakers.
    const member = members.find(({ roleId }) => roleId === speakerId);
    if (!member) return [];
    const sender = { senderId: speakerId, senderName: member.name, senderAvatar: member.avatar };
    return [sentences.map((sentence) => ({ sequence: sequence++, ...sender, sentence }))];
  });
}
