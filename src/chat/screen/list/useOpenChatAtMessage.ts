import { useEffect, useEffectEvent, useLayoutEffect, useReducer, useRef } from 'react';
import type { LocalMessage } from '@/model';
import type { ChatLayout } from '../layout/useChatLayout';

interface OpenChatAtMessageInput {
  /**
   * Id of the message to scroll to when the chat opens. Never changes, because `MessageList` mounts
   * a new list for each target.
   */
  targetId?: string;
  rows: LocalMessage[];
  isLoading: boolean;
  layout: Pick<ChatLayout, 'list' | 'isGlass' | 'leaveEnd' | 'followIfAtEnd'>;
}

/**
 * The stages of opening a chat at a message:
 * - "unmeasured": the list has not rendered its rows yet.
 * - "measured": the hidden list scrolls to the message.
 * - "highlighted": the message is in view and flashes.
 * - "done": the list behaves like any other. Without a target, this is the only stage.
 */
type ScrollToMessageStage = 'unmeasured' | 'measured' | 'highlighted' | 'done';

type ScrollToMessageEvent = 'rowsMeasured' | 'targetMissing' | 'targetReached' | 'highlightEnded';

/**
 * For each stage, the events that end the stage, and the next stage. All other events are ignored.
 */
const NEXT_SCROLL_STAGES: Record<
  ScrollToMessageStage,
  Partial<Record<ScrollToMessageEvent, ScrollToMessageStage>>
> = {
  unmeasured: { rowsMeasured: 'measured', targetMissing: 'done' },
  measured: { targetReached: 'highlighted', targetMissing: 'done' },
  highlighted: { highlightEnded: 'done' },
  done: {},
};

const getNextScrollStage = (
  stage: ScrollToMessageStage,
  event: ScrollToMessageEvent,
): ScrollToMessageStage => NEXT_SCROLL_STAGES[stage][event] ?? stage;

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
  list: ChatLayout['list'],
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
 * Returns a function that runs a callback, or delays the callback while `isPaused` is true. A
 * callback that is delayed several times runs only once, so do not pass a new arrow function each
 * time.
 */
function usePostponedCallbacks(isPaused: boolean): (call: () => void) => void {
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
 * Opens a chat at a message: scrolls to the message while the list is hidden, and then shows and
 * highlights the message. If the message is not loaded, the chat opens at its end, as usual.
 */
export function useOpenChatAtMessage({
  targetId,
  rows,
  isLoading,
  layout,
}: OpenChatAtMessageInput) {
  const { list, isGlass, leaveEnd, followIfAtEnd } = layout;
  const [stage, dispatch] = useReducer(
    getNextScrollStage,
    targetId === undefined ? 'done' : 'unmeasured',
  );
  const isJumping = stage === 'unmeasured' || stage === 'measured';
  const contentHeight = useRef(0);

  const index = targetId === undefined ? -1 : rows.findIndex(({ id }) => id === targetId);
  const isFound = index >= 0;
  // The translucent composer (`isGlass`) covers the end of the list. If the target is the last
  // message, scroll further, so that the message is not covered.
  const mustScrollToEnd = isGlass && index === rows.length - 1;

  // Load more messages only after the jump, because new rows would move the target message.
  const loadAfterJump = usePostponedCallbacks(isJumping);

  useLayoutEffect(() => {
    if (isJumping && isFound) leaveEnd();
  }, [isJumping, isFound, index, leaveEnd]);

  const finishJump = useEffectEvent(() => {
    dispatch(isFound ? 'targetReached' : 'targetMissing');
    if (isFound) followIfAtEnd(contentHeight.current);
  });
  // Wait until the rows are measured, and then scroll to the message. If the message was not found,
  // there is no row to wait for.
  const canJump = isJumping && !isLoading && (stage === 'measured' || !isFound);
  useEffect(() => {
    if (!canJump) return undefined;
    const controller = new AbortController();
    const { signal } = controller;
    const jump = async () => {
      if (index >= 0) await jumpToRow(list, { index, mustScrollToEnd }, signal);
      await waitForNextFrame();
      if (!signal.aborted) finishJump();
    };
    void jump();
    return () => controller.abort();
  }, [canJump, list, index, mustScrollToEnd]);

  // End the highlight after a delay. Otherwise the message would flash again each time it scrolls
  // into view.
  useEffect(() => {
    if (stage !== 'highlighted') return undefined;
    const timer = setTimeout(() => dispatch('highlightEnded'), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [stage]);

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
      // The list calls this often. Dispatch only the first time, to prevent unnecessary re-renders.
      if (isFound && stage === 'unmeasured') dispatch('rowsMeasured');
    },
  };
}
