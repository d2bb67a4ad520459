import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { LocalMessage } from '@/model';
import type { ChatDock } from '../dock/useChatDock';

interface OpeningInput {
  /** The message that the chat is opened at. */
  targetId?: string;
  rows: LocalMessage[];
  isLoading: boolean;
  dock: Pick<ChatDock, 'list' | 'isGlass' | 'leaveEnd' | 'notePlace'>;
}

/** The flash is over by then. */
const MARKED_MS = 1000;

const nextFrame = () => new Promise(requestAnimationFrame);

/**
 * Brings the message into the middle of the list that the chat is opened at. Twice, because the
 * rows around it have their true heights only once they have been drawn there.
 */
export function useOpenAtMessage({ targetId, rows, isLoading, dock }: OpeningInput) {
  const [finishedId, setFinishedId] = useState<string>();
  const [markedId, setMarkedId] = useState<string>();
  const [measuredId, setMeasuredId] = useState<string>();
  const isJumping = targetId !== undefined && finishedId !== targetId;
  const index = targetId === undefined ? -1 : rows.findIndex(({ id }) => id === targetId);
  const { list, isGlass, leaveEnd, notePlace } = dock;
  const contentHeight = useRef(0);

  /** Pages that came due during the jump would have moved its target. */
  const postponed = useRef(new Set<() => void>());
  const whenStill = (load: () => void) => {
    if (isJumping) postponed.current.add(load);
    else load();
  };

  useLayoutEffect(() => {
    if (isJumping && index >= 0) leaveEnd();
  }, [isJumping, index, leaveEnd]);

  const scroll = useEffectEvent(async () => {
    const isLast = index === rows.length - 1;
    // What fails to scroll shows the target no worse than before.
    await (
      isGlass && isLast
        ? list.current?.scrollToEnd({ animated: false })
        : list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: false })
    )?.catch(() => undefined);
  });
  const finish = useEffectEvent(() => {
    setFinishedId(targetId);
    setMarkedId(targetId);
    if (index >= 0) notePlace(contentHeight.current);
    const loads = [...postponed.current];
    postponed.current.clear();
    loads.forEach((load) => load());
  });

  // The list draws a row anew that comes back into view, and it would flash once more.
  useEffect(() => {
    if (markedId === undefined) return undefined;
    const timer = setTimeout(() => setMarkedId(undefined), MARKED_MS);
    return () => clearTimeout(timer);
  }, [markedId]);

  const isFound = index >= 0;
  const isMeasured = measuredId === targetId;
  useEffect(() => {
    if (!isJumping || isLoading || (isFound && !isMeasured)) return undefined;
    let isCurrent = true;
    void (async () => {
      for (let round = 0; isFound && round < 2; round += 1) {
        await nextFrame();
        if (isCurrent) await scroll();
      }
      await nextFrame();
      if (isCurrent) finish();
    })();
    return () => {
      isCurrent = false;
    };
  }, [isJumping, isLoading, isFound, isMeasured, index, isGlass]);

  return {
    whenStill,
    /** The list stands somewhere else yet. */
    isJumping,
    /** The message to mark for a moment, once it is in its place. */
    markedId,
    onContentSizeChange: (height: number) => {
      contentHeight.current = height;
      if (isFound) setMeasuredId(targetId);
    },
  };
}
