import { createChildController, getChatSignal, getSessionSignal } from '@/core/events';
import { getGroupChatId } from '../records/changeGroup';
import { waitUnlessAborted } from './waits';

/** A round in progress. Call `end` in any case, or all later rounds of the queue wait for ever. */
interface QueuedRound {
  /** Aborted when the round is cancelled, the chat is cleared or deleted, or the session ends. */
  signal: AbortSignal;
  /** Resolves when all earlier rounds have ended. Rejects if this round is aborted before that. */
  waitForEarlierRounds: () => Promise<void>;
  end: () => void;
}

/** For each group with rounds in progress, the queue of the screen that has begun them. */
const activeQueues = new Map<string, RoundQueue>();

/**
 * The rounds that one screen has begun. The AI writes them in parallel, but their messages appear in
 * one round after the other.
 */
export class RoundQueue {
  private readonly rounds = new Set<AbortController>();
  /** Resolves when all rounds so far have ended. */
  private allEnded: Promise<void> = Promise.resolve();

  constructor(private readonly onBusyChange: (isBusy: boolean) => void) {}

  /** Begins a round. Cancels the rounds that another screen of the same group has begun. */
  begin(groupId: string | undefined): QueuedRound {
    if (groupId !== undefined) this.activate(groupId);
    const round = createChildController(
      groupId === undefined ? getSessionSignal() : getChatSignal(getGroupChatId(groupId)),
    );
    this.rounds.add(round);
    this.onBusyChange(true);

    const earlierEnded = this.allEnded;
    let markEnded = (): void => undefined;
    const thisEnded = new Promise<void>((resolve) => {
      markEnded = resolve;
    });
    this.allEnded = earlierEnded.then(() => thisEnded);

    return {
      signal: round.signal,
      waitForEarlierRounds: () => waitUnlessAborted(round.signal, earlierEnded),
      end: () => {
        markEnded();
        // An ended round must not stay in memory as a listener of the chat's signal.
        round.abort();
        this.rounds.delete(round);
        if (groupId !== undefined) this.deactivateIfIdle(groupId);
        this.onBusyChange(this.rounds.size > 0);
      },
    };
  }

  /** Cancels all rounds of this screen. */
  cancel(): void {
    const rounds = [...this.rounds];
    this.rounds.clear();
    rounds.forEach((round) => round.abort());
    this.onBusyChange(false);
  }

  private activate(groupId: string): void {
    const activeQueue = activeQueues.get(groupId);
    if (activeQueue === this) return;
    activeQueue?.cancel();
    activeQueues.set(groupId, this);
  }

  private deactivateIfIdle(groupId: string): void {
    const isActive = activeQueues.get(groupId) === this;
    if (isActive && this.rounds.size === 0) activeQueues.delete(groupId);
  }
}
