import { createChildAbortController, getChatSignal } from '@/core/events';
import { getGroupChatId } from '../records/updateGroup';
import { waitUnlessAborted } from './abortableWaits';
import type { GroupRoundResult } from './types';

interface RunningRound {
  /** Aborted when the round is cancelled, the chat is cleared or deleted, or the session ends. */
  signal: AbortSignal;
  /** Resolves when all earlier rounds have ended. Rejects if this round is aborted first. */
  waitForEarlierRounds: () => Promise<unknown>;
}

type RoundWork = (round: RunningRound) => Promise<void>;

/**
 * The queues with running rounds, by the group's id. The same group can be open on several screens,
 * but only one of them runs rounds.
 */
const activeQueues = new Map<string, GroupRoundQueue>();

/**
 * The rounds that one screen has requested. The AI writes several rounds in parallel, but their
 * messages are shown one round after another.
 */
export class GroupRoundQueue {
  private readonly running = new Set<AbortController>();
  /** Resolves when all rounds that were started so far have ended. */
  private allEnded: Promise<unknown> = Promise.resolve();

  constructor(private readonly onBusyChange: (isBusy: boolean) => void) {}

  /**
   * Runs `work` as a new round, and cancels the rounds that another screen of the group has
   * started. Resolves to "aborted" if this round is cancelled, and rejects if `work` fails.
   */
  run(groupId: string, work: RoundWork): Promise<GroupRoundResult['status']> {
    const earlierRounds = this.allEnded;
    const result = this.runRound(groupId, work, earlierRounds);
    this.allEnded = Promise.allSettled([earlierRounds, result]);
    return result;
  }

  private async runRound(
    groupId: string,
    work: RoundWork,
    earlierRounds: Promise<unknown>,
  ): Promise<GroupRoundResult['status']> {
    const activeQueue = activeQueues.get(groupId);
    if (activeQueue !== this) activeQueue?.cancel();
    activeQueues.set(groupId, this);

    const controller = createChildAbortController(getChatSignal(getGroupChatId(groupId)));
    const { signal } = controller;
    this.running.add(controller);
    this.onBusyChange(true);
    try {
      await work({
        signal,
        waitForEarlierRounds: () => waitUnlessAborted(signal, earlierRounds),
      });
      return signal.aborted ? 'aborted' : 'completed';
    } catch (error) {
      if (signal.aborted) return 'aborted';
      throw error;
    } finally {
      // Aborting removes the round's listener from the chat's signal. Otherwise, the round would
      // stay in memory.
      controller.abort();
      this.running.delete(controller);
      const isBusy = this.running.size > 0;
      if (!isBusy && activeQueues.get(groupId) === this) activeQueues.delete(groupId);
      this.onBusyChange(isBusy);
    }
  }

  /**
   * Cancels all rounds that this screen has started. The screen stops being busy immediately, even
   * if the cancelled requests are still ending.
   */
  cancel(): void {
    const controllers = [...this.running];
    this.running.clear();
    controllers.forEach((controller) => controller.abort());
    this.onBusyChange(false);
  }
}
