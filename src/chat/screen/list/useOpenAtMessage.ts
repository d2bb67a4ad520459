import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { LocalMessage } from '@/model';
import type { ChatLayout } from '../layout/useChatLayout';

interface OpenAtMessageInput {
  /** Id of the message to scroll to when the chat opens. */
  targetId?: string;
  rows: LocalMessage[];
  isLoading: boolean;
  layout: Pick<ChatLayout, 'list' | 'isGlass' | 'leaveEnd' | 'followIfAtEnd'>;
}

/**
 * The steps of opening a chat at a message:
 * - "unmeasured": the list has not rendered its rows yet.
 * - "measured": the list can scroll to the message.
 * - "highlighted": the message is in view and flashes.
 * - "done": the list behaves like any other.
 */
type OpeningStage = 'unmeasured' | 'measured' | 'highlighted' | 'done';

/**
 * How long a message counts as highlighted, in milliseconds. Must be longer than the animation that
 * highlights the message.
 */
const HIGHLIGHT_MS = 1000;

const waitForNextFrame = () => new Promise(requestAnimationFrame);

/**
 * Scrolls a row to the middle of the list. Scrolls twice, because the heights of the rows around it
 * are only estimated at first. Never rejects: if scrolling fails, the list stays at its current
 * position.
 */
async function jumpToRow(
  list: ChatLayout['list'],
  target: { index: number; isAtEnd: boolean },
  signal: AbortSignal,
): Promise<void> {
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await waitForNextFrame();
    if (signal.aborted) return;
    try {
      if (target.isAtEnd) await list.current?.scrollToEnd({ animated: false });
      else {
        const { index } = target;
        await list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: false });
      }
    } catch {
      // Ignore the error: the second attempt may succeed, and otherwise the list stays where it is.
    }
  }
}

/**
 * Returns a function that runs a callback, or postpones it while `isPaused` is true. A callback
 * that is postponed several times runs only once, so pass the same function each time, not a new
 * arrow function.
 */
function usePostponedCalls(isPaused: boolean): (call: () => void) => void {
  const postponedCalls = useRef(new Set<() => void>());
  useEffect(() => {
    if (isPaused) return;
    const calls = [...postponedCalls.current];
    postponedCalls.current.clear();
    calls.forEach((call) => call());
  }, [isPaused]);
  return (call) => {
    if (isPaused) postponedCalls.current.add(call);
    else call();
  };
}

/**
 * Returns the current stage of opening the chat at the message `targetId`, and a function that sets
 * the stage. A new `targetId` starts again at the first stage.
 */
function useOpeningStage(targetId?: string): [OpeningStage, (next: OpeningStage) => void] {
  const [progress, setProgress] = useState<{ targetId?: string; stage: OpeningStage }>();
  const setStage = (stage: OpeningStage) => setProgress({ targetId, stage });
  if (targetId === undefined) return ['done', setStage];
  return [progress?.targetId === targetId ? progress.stage : 'unmeasured', setStage];
}

/**
 * Opens a chat at a message: scrolls to the message while the list is hidden, and then shows and
 * highlights the message. If the message is not loaded, the chat opens at its end, as usual.
 */
export function useOpenAtMessage({ targetId, rows, isLoading, layout }: OpenAtMessageInput) {
  const { list, isGlass, leaveEnd, followIfAtEnd } = layout;
  const [stage, setStage] = useOpeningStage(targetId);
  const isJumping = stage === 'unmeasured' || stage === 'measured';
  const contentHeight = useRef(0);

  const index = targetId === undefined ? -1 : rows.findIndex(({ id }) => id === targetId);
  const isFound = index >= 0;
  const isAtEnd = isGlass && index === rows.length - 1;

  // Load more messages only after the jump, because new rows would move the target message.
  const loadAfterJump = usePostponedCalls(isJumping);

  useLayoutEffect(() => {
    if (isJumping && isFound) leaveEnd();
  }, [isJumping, isFound, index, leaveEnd]);

  const finishJump = useEffectEvent(() => {
    setStage(isFound ? 'highlighted' : 'done');
    if (isFound) followIfAtEnd(contentHeight.current);
  });
  // If the message is not loaded, there is no row to scroll to, so do not wait until the rows are
  // measured.
  const canJump = isJumping && !isLoading && (stage === 'measured' || !isFound);
  useEffect(() => {
    if (!canJump) return undefined;
    const controller = new AbortController();
    const { signal } = controller;
    const jump = async () => {
      if (index >= 0) await jumpToRow(list, { index, isAtEnd }, signal);
      await waitForNextFrame();
      if (!signal.aborted) finishJump();
    };
    void jump();
    return () => controller.abort();
  }, [canJump, list, index, isAtEnd]);

  const endHighlight = useEffectEvent(() => setStage('done'));
  // End the highlight after a delay. Otherwise the message would flash again each time it scrolls
  // into view.
  useEffect(() => {
    if (stage !== 'highlighted') return undefined;
    const timer = setTimeout(() => endHighlight(), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [stage, targetId]);

  return {
    /**
     * Runs a function that loads more messages. If the list is still scrolling to the target
     * message, runs the function afterwards.
     */
    loadAfterJump,
    /** Whether the list is still hidden because it has not scrolled to the target message yet. */
    isJumping,
    highlightedId: stage === 'highlighted' ? targetId : undefined,
    onContentSizeChange(height: number) {
      contentHeight.current = height;
      if (isFound && stage === 'unmeasured') setStage('measured');
    },
  };
}
