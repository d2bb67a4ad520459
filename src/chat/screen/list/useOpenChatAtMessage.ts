import { useEffect, useRef, useState, type RefObject } from 'react';
import type { LocalMessage } from '@/model';
import type { MessageListRef } from './MessageListRef';

interface OpenChatAtMessageInput {
  /**
   * Id of the message to scroll to when the chat opens. Never changes, because `MessageList` mounts
   * a new list for each target.
   */
  targetId?: string;
  rows: LocalMessage[];
  isLoading: boolean;
  list: RefObject<MessageListRef | null>;
  /** Whether the composer has a glass effect and overlaps the bottom of the list. */
  isGlass: boolean;
}

/**
 * The stages of opening a chat at a message:
 * - "jumping": the list is hidden, and scrolls to the message as soon as its row is measured.
 * - "highlighted": the message is in view and flashes.
 * - "done": the list behaves like any other. Without a target, this is the only stage.
 */
type OpeningStage = 'jumping' | 'highlighted' | 'done';

/**
 * How long a message counts as highlighted, in milliseconds. Must be longer than the animation that
 * highlights the message.
 */
const HIGHLIGHT_MS = 1000;

const waitForNextFrame = () => new Promise(requestAnimationFrame);

/**
 * Scrolls to a row, or to the end of the list if `mustScrollToEnd` is true. Scrolls twice, because
 * at first, the heights of the rows are only estimated.
 */
async function jumpToRow(
  list: RefObject<MessageListRef | null>,
  target: { index: number; mustScrollToEnd: boolean },
  signal: AbortSignal,
): Promise<void> {
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await waitForNextFrame();
    if (signal.aborted) return;
    try {
      if (target.mustScrollToEnd) {
        await list.current?.scrollToEnd({ animated: false });
      } else {
        const { index } = target;
        await list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: false });
      }
    } catch {
      // Ignore the error, because the second attempt may succeed.
    }
  }
}

/**
 * Returns a function that loads a page of older or newer messages. If `isPaused` is true, the page
 * is loaded when `isPaused` becomes false, and only once, even if it was requested several times.
 */
function usePausableMessageLoader(isPaused: boolean) {
  const pausedLoads = useRef(new Map<'older' | 'newer', () => void>());
  useEffect(() => {
    if (isPaused) return;
    const loads = [...pausedLoads.current.values()];
    pausedLoads.current.clear();
    loads.forEach((load) => load());
  }, [isPaused]);
  return (page: 'older' | 'newer', load: () => void): void => {
    if (isPaused) pausedLoads.current.set(page, load);
    else load();
  };
}

/**
 * Opens a chat at a message: scrolls to the message while the list is hidden, and then shows and
 * highlights the message. If the message is not loaded, the chat opens at its end, as usual.
 */
export function useOpenChatAtMessage({
  targetId,
  rows,
  isLoading,
  list,
  isGlass,
}: OpenChatAtMessageInput) {
  const [stage, setStage] = useState<OpeningStage>(targetId === undefined ? 'done' : 'jumping');
  const [areRowsMeasured, setAreRowsMeasured] = useState(false);
  const isJumping = stage === 'jumping';

  const index = targetId === undefined ? -1 : rows.findIndex(({ id }) => id === targetId);
  const isFound = index >= 0;
  // A composer with a glass effect (`isGlass`) overlaps the bottom of the list. If the target is
  // the last message, scroll to the end of the list, so that the composer does not cover the
  // message.
  const mustScrollToEnd = isGlass && index === rows.length - 1;

  // Wait until the rows are measured before scrolling to the message. If the message was not found,
  // do not wait, because there is nothing to scroll to.
  const canJump = isJumping && !isLoading && (areRowsMeasured || !isFound);
  useEffect(() => {
    if (!canJump) return undefined;
    const controller = new AbortController();
    const { signal } = controller;
    const jump = async () => {
      if (isFound) await jumpToRow(list, { index, mustScrollToEnd }, signal);
      await waitForNextFrame();
      if (!signal.aborted) setStage(isFound ? 'highlighted' : 'done');
    };
    void jump();
    return () => controller.abort();
  }, [canJump, list, isFound, index, mustScrollToEnd]);

  // End the highlight after a delay. Otherwise the message would flash again each time it scrolls
  // into view.
  useEffect(() => {
    if (stage !== 'highlighted') return undefined;
    const timer = setTimeout(() => setStage('done'), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [stage]);

  return {
    /**
     * Loads a page of messages. If the list is still jumping to the target message, waits until the
     * jump has ended, because new rows would move that message.
     */
    loadAfterJump: usePausableMessageLoader(isJumping),
    /** Whether the list is still hidden because it has not scrolled to the target message yet. */
    isJumping,
    isTargetFound: isFound,
    highlightedId: stage === 'highlighted' ? targetId : undefined,
    /**
     * Call this when the list has measured its rows. The list scrolls to the target message only
     * after this call.
     */
    onRowsMeasured(): void {
      if (isJumping) setAreRowsMeasured(true);
    },
  };
}
