import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { LocalMessage } from '@/model';
import type { ChatLayout } from '../layout/useChatLayout';

interface OpenAtMessageInput {
  /** The message to scroll to when the chat opens. */
  targetId?: string;
  rows: LocalMessage[];
  isLoading: boolean;
  layout: Pick<ChatLayout, 'list' | 'isGlass' | 'leaveEnd' | 'followIfAtEnd'>;
}

/**
 * - "unmeasured": the list has not rendered the target's chat yet.
 * - "measured": the list can scroll to the target.
 * - "highlighted": the target is in view, and flashes.
 * - "done": the list behaves like any other.
 */
type Stage = 'unmeasured' | 'measured' | 'highlighted' | 'done';

/** Longer than the flash of a highlighted message. */
const HIGHLIGHT_MS = 1000;

const nextFrame = () => new Promise(requestAnimationFrame);

/**
 * Opens a chat at a message: scrolls it to the middle of the list, then highlights it. The list is
 * hidden until then. If the message is not loaded, the chat opens as usual.
 */
export function useOpenAtMessage({ targetId, rows, isLoading, layout }: OpenAtMessageInput) {
  const [progress, setProgress] = useState<{ targetId?: string; stage: Stage }>({ stage: 'done' });
  // An open chat can get another target.
  const stage = progress.targetId === targetId ? progress.stage : 'unmeasured';
  const isMeasured = stage !== 'unmeasured';
  const isJumping = targetId !== undefined && (stage === 'unmeasured' || stage === 'measured');
  const index = targetId === undefined ? -1 : rows.findIndex(({ id }) => id === targetId);
  const isFound = index >= 0;
  const { list, isGlass, leaveEnd, followIfAtEnd } = layout;
  const contentHeight = useRef(0);

  /** Loads that were requested during the jump. New rows would have moved its target. */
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
      // The list appears where it is.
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
      // Scroll twice, because the rows around the target get their real heights once they are drawn.
      for (let attempt = 0; isFound && attempt < 2; attempt += 1) {
        await nextFrame();
        if (isCurrent) await scrollToTarget();
      }
      await nextFrame();
      if (isCurrent) finish();
    };
    void jump();
    return () => {
      isCurrent = false;
    };
  }, [isJumping, isLoading, isFound, isMeasured, index, isGlass]);

  // Otherwise the message would flash again whenever it scrolls back into view.
  useEffect(() => {
    if (stage !== 'highlighted') return undefined;
    const timer = setTimeout(() => setProgress({ targetId, stage: 'done' }), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [stage, targetId]);

  return {
    /** Runs a function that loads more messages, as soon as the list is at its target. */
    loadAfterJump,
    /** Whether the list is not at its target yet. */
    isJumping,
    highlightedId: stage === 'highlighted' ? targetId : undefined,
    onContentSizeChange(height: number) {
      contentHeight.current = height;
      if (isFound && !isMeasured) setProgress({ targetId, stage: 'measured' });
    },
  };
}
