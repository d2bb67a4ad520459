import { createChildAbortController, getChatSignal } from '@/core/events';
import { getGroupChatId } from '../records/updateGroup';
import { waitUnlessAborted } from './abortableWaits';
import type { GroupReplyResult } from './types';

/** One round of a group's conversation, in which the AI writes messages for several members. */
interface GroupReplyRound {
  /** Aborted when the round is cancelled, the chat is cleared or deleted, or the session ends. */
  signal: AbortSignal;
  /** Resolves when all earlier rounds have ended. Rejects if this round is aborted first. */
  waitForEarlierRounds: () => Promise<void>;
}

type GroupReplyRoundWork = (round: GroupReplyRound) => Promise<void>;

interface RoundInProgress {
  groupId: string;
  queue: GroupReplyQueue;
  controller: AbortController;
}

/** The rounds in progress on all screens. The same group can be open on several screens. */
const roundsInProgress = new Set<RoundInProgress>();

/**
 * The rounds of group replies that one screen has requested. The AI writes several rounds in
 * parallel, but their messages are shown one round after another.
 */
export class GroupReplyQueue {
  /** Resolves when all rounds that were started so far have ended. */
  private allEnded: Promise<void> = Promise.resolve();

  constructor(private readonly onBusyChange: (isBusy: boolean) => void) {}

  /**
   * Runs `work` as a new round, and cancels the rounds that other screens of the group have
   * started. Resolves to "aborted" if this round is cancelled, and rejects if `work` fails.
   */
  run(groupId: string, work: GroupReplyRoundWork): Promise<GroupReplyResult['status']> {
    const earlierRounds = this.allEnded;
    const result = this.runWork(groupId, work, earlierRounds);
    this.allEnded = Promise.allSettled([earlierRounds, result]).then(() => undefined);
    return result;
  }

  private async runWork(
    groupId: string,
    work: GroupReplyRoundWork,
    earlierRounds: Promise<void>,
  ): Promise<GroupReplyResult['status']> {
    cancelRoundsOfOtherScreens(groupId, this);
    const controller = createChildAbortController(getChatSignal(getGroupChatId(groupId)));
    const { signal } = controller;
    const entry = { groupId, queue: this, controller };
    roundsInProgress.add(entry);
    this.onBusyChange(true);
    try {
      await work({
        signal,
        waitForEarlierRounds: () => waitUnlessAborted(signal, earlierRounds),
      });
      return 'completed';
    } catch (error) {
      if (signal.aborted) return 'aborted';
      throw error;
    } finally {
      // Aborting removes the round's listener from the chat's signal. Otherwise, the round would
      // stay in memory.
      controller.abort();
      roundsInProgress.delete(entry);
      this.onBusyChange(this.getRounds().length > 0);
    }
  }

  /**
   * Cancels all rounds that this screen has started. The screen stops being busy immediately, even
   * if the cancelled requests are still ending.
   */
  cancel(): void {
    const rounds = this.getRounds();
    rounds.forEach((round) => roundsInProgress.delete(round));
    rounds.forEach(({ controller }) => controller.abort());
    this.onBusyChange(false);
  }

  private getRounds(): RoundInProgress[] {
    return [...roundsInProgress].filter(({ queue }) => queue === this);
  }
}

function cancelRoundsOfOtherScreens(groupId: string, queue: GroupReplyQueue): void {
  const others = [...roundsInProgress].filter(
    (round) => round.groupId === groupId && round.queue !== queue,
  );
  new Set(others.map((round) => round.queue)).forEach((other) => other.cancel());
}
