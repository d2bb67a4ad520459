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
 * - "unmeasured": the list has not rendered the message's chat yet.
 * - "measured": the list can scroll to the message.
 * - "highlighted": the message is in view and flashes.
 * - "done": the list behaves like any other.
 */
type OpeningStage = 'unmeasured' | 'measured' | 'highlighted' | 'done';

/** How long a message stays highlighted, in milliseconds. Must be longer than its flash. */
const HIGHLIGHT_MS = 1000;

const waitForNextFrame = () => new Promise(requestAnimationFrame);

/**
 * Opens a chat at a message: scrolls the message to the middle of the list, and then highlights it.
 * Hides the list until then. If the message is not loaded, the chat opens at its end, as usual.
 */
export function useOpenAtMessage({ targetId, rows, isLoading, layout }: OpenAtMessageInput) {
  const [progress, setProgress] = useState<{ targetId?: string; stage: OpeningStage }>({
    stage: 'done',
  });
  // `targetId` can change while the chat is open. Ignore the progress for the earlier message.
  const stage = progress.targetId === targetId ? progress.stage : 'unmeasured';
  const isMeasured = stage !== 'unmeasured';
  const isJumping = targetId !== undefined && (stage === 'unmeasured' || stage === 'measured');
  const index = targetId === undefined ? -1 : rows.findIndex(({ id }) => id === targetId);
  const isFound = index >= 0;
  const { list, isGlass, leaveEnd, followIfAtEnd } = layout;
  const contentHeight = useRef(0);

  /**
   * Functions that load more messages, requested while the list is scrolling to the target message.
   * They are called afterwards, because new rows would move that message.
   */
  const postponedLoads = useRef(new Set<() => void>());
  const loadAfterJump = (load: () => void) => {
    if (isJumping) postponedLoads.current.add(load);
    else load();
  };

  useLayoutEffect(() => {
    if (isJumping && index >= 0) leaveEnd();
  }, [isJumping, index, leaveEnd]);

  const scrollToTarget = useEffectEvent(async () => {
    const isLast = index === rows.length - 1;
    try {
      if (isGlass && isLast) await list.current?.scrollToEnd({ animated: false });
      else await list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: false });
    } catch {
      // If the jump fails, the list is shown at its current position.
    }
  });
  const finish = useEffectEvent(() => {
    setProgress({ targetId, stage: 'highlighted' });
    if (isFound) followIfAtEnd(contentHeight.current);
    const loads = [...postponedLoads.current];
    postponedLoads.current.clear();
    loads.forEach((load) => load());
  });

  useEffect(() => {
    const mustWait = isLoading || (isFound && !isMeasured);
    if (!isJumping || mustWait) return undefined;
    let isCurrent = true;
    const jump = async () => {
      // Scroll twice, since the rows around the target have only estimated heights until they are
      // rendered.
      for (let attempt = 0; isFound && attempt < 2; attempt += 1) {
        await waitForNextFrame();
        if (isCurrent) await scrollToTarget();
      }
      await waitForNextFrame();
      if (isCurrent) finish();
    };
    void jump();
    return () => {
      isCurrent = false;
    };
  }, [isJumping, isLoading, isFound, isMeasured, index, isGlass]);

  // End the highlight after a delay. Otherwise the message would flash again each time it scrolls
  // into view.
  useEffect(() => {
    if (stage !== 'highlighted') return undefined;
    const timer = setTimeout(() => setProgress({ targetId, stage: 'done' }), HIGHLIGHT_MS);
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
      if (isFound && !isMeasured) setProgress({ targetId, stage: 'measured' });
    },
  };
}
