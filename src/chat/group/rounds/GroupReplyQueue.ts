import { createChildAbortController, getChatSignal } from '@/core/events';
import { getGroupChatId } from '../records/updateGroup';
import { waitUnlessAborted } from './abortableWaits';

/**
 * One round of a group's conversation, in which the AI writes messages for several members. Always
 * call `end`, because the messages of later rounds are not shown until then.
 */
interface QueuedGroupReply {
  /** Aborted when the round is cancelled, the chat is cleared or deleted, or the session ends. */
  signal: AbortSignal;
  /** Resolves when all earlier rounds have ended. Rejects if this round is aborted first. */
  waitForEarlierRounds: () => Promise<void>;
  end: () => void;
}

/** Returns a promise that resolves when the function `complete` is called. */
function createDeferred(): { completed: Promise<void>; complete: () => void } {
  let complete = (): void => undefined;
  const completed = new Promise<void>((resolve) => {
    complete = resolve;
  });
  return { completed, complete };
}

/**
 * The queue that is currently requesting replies for each group, by group id. If the user opens the
 * group on another screen and requests replies there, that screen's queue takes over.
 */
const activeReplyQueuesByGroupId = new Map<string, GroupReplyQueue>();

/**
 * The rounds that one screen has started. In a round, the AI writes the next messages of several
 * members of the group. The AI writes several rounds in parallel, but their messages are shown one
 * round after another.
 */
export class GroupReplyQueue {
  private readonly rounds = new Set<AbortController>();
  /** Resolves when all rounds that were started so far have ended. */
  private allEnded: Promise<void> = Promise.resolve();

  constructor(private readonly onBusyChange: (isBusy: boolean) => void) {}

  /** Starts a round. Cancels the rounds that another screen of the same group has started. */
  begin(groupId: string): QueuedGroupReply {
    this.cancelOtherQueue(groupId);
    const round = createChildAbortController(getChatSignal(getGroupChatId(groupId)));
    this.rounds.add(round);
    this.onBusyChange(true);

    const earlierEnded = this.allEnded;
    const thisRound = createDeferred();
    this.allEnded = earlierEnded.then(() => thisRound.completed);

    return {
      signal: round.signal,
      waitForEarlierRounds: () => waitUnlessAborted(round.signal, earlierEnded),
      end: () => {
        thisRound.complete();
        // Abort the ended round to remove its listener from the chat's signal. Otherwise, the round
        // would stay in memory.
        round.abort();
        this.rounds.delete(round);
        this.deactivateIfIdle(groupId);
        this.onBusyChange(this.rounds.size > 0);
      },
    };
  }

  /**
   * Cancels all rounds that this screen has started. The screen stops being busy immediately, even
   * if the cancelled requests are still ending.
   */
  cancel(): void {
    const rounds = [...this.rounds];
    this.rounds.clear();
    rounds.forEach((round) => round.abort());
    this.onBusyChange(false);
  }

  private cancelOtherQueue(groupId: string): void {
    const activeQueue = activeReplyQueuesByGroupId.get(groupId);
    if (activeQueue === this) return;
    activeQueue?.cancel();
    activeReplyQueuesByGroupId.set(groupId, this);
  }

  private deactivateIfIdle(groupId: string): void {
    const isActive = activeReplyQueuesByGroupId.get(groupId) === this;
    if (isActive && this.rounds.size === 0) activeReplyQueuesByGroupId.delete(groupId);
  }
}
