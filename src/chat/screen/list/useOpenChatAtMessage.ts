import { useState, type RefObject } from 'react';
import { waitWithTimeout } from '@/core/api/waitWithTimeout';
import type { LocalMessage } from '@/model';
import { HIGHLIGHT_MS } from './HighlightedRow';
import type { MessageListRef } from './MessageListRef';
import { BOTTOM_SPACER_ROW } from './messageRows';

/** The list is shown after this time, even if it is still scrolling. In milliseconds. */
const MAX_HIDDEN_MS = 5000;

/**
 * While "jumping", the hidden list scrolls to a message. While "highlighted", the message flashes.
 * A chat that opens at its end begins with "done".
 */
type OpeningStage = 'jumping' | 'highlighted' | 'done';

interface OpenChatAtMessageInput {
  list: RefObject<MessageListRef | null>;
  /** The messages that are loaded when the list is mounted. */
  rows: LocalMessage[];
  /** Id of the message to scroll to. Must not change while the list is mounted. */
  targetId?: string;
  /** Whether the composer has a glass effect and overlaps the bottom of the list. */
  isGlass: boolean;
}

/**
 * Opens a chat at a message: scrolls to the message while the list is hidden, and then shows and
 * highlights the message. If the message is not loaded, the chat opens at its end, as usual.
 */
export function useOpenChatAtMessage({ list, rows, targetId, isGlass }: OpenChatAtMessageInput) {
  const [stage, setStage] = useState<OpeningStage>(() =>
    rows.some(({ id }) => id === targetId) ? 'jumping' : 'done',
  );

  /** Scrolls to the message. Call this when the list has measured its first rows. Never rejects. */
  const jumpToTarget = async (): Promise<void> => {
    if (stage !== 'jumping' || targetId === undefined) return;
    await waitWithTimeout(scrollToMessage(list, targetId, isGlass), MAX_HIDDEN_MS);
    await waitForNextFrame();
    setStage('highlighted');
    // End the highlight when its animation has ended. Otherwise, the message would flash again each
    // time it scrolls into view.
    setTimeout(() => setStage('done'), HIGHLIGHT_MS);
  };

  return {
    /** Whether the list must be hidden, because it has not scrolled to the message yet. */
    isJumping: stage === 'jumping',
    highlightedId: stage === 'highlighted' ? targetId : undefined,
    jumpToTarget,
  };
}

const waitForNextFrame = () => new Promise(requestAnimationFrame);

/** Never rejects. */
async function scrollToMessage(
  list: RefObject<MessageListRef | null>,
  messageId: string,
  isGlass: boolean,
): Promise<void> {
  const findIndex = () => list.current?.props.data?.findIndex(({ id }) => id === messageId) ?? -1;
  let index: number;
  let scrollCount = 0;
  do {
    await waitForNextFrame();
    index = findIndex();
    // If the list has not measured its rows yet, scrolling fails. Show the list anyway.
    if (list.current) await scrollToRow(list.current, index, isGlass).catch(() => undefined);
    scrollCount += 1;
    // Scroll twice, because at first, the heights of the rows are only estimated. Scroll again if
    // messages from the server have moved the message in the meantime.
  } while (scrollCount < 2 || findIndex() !== index);
}

async function scrollToRow(list: MessageListRef, index: number, isGlass: boolean): Promise<void> {
  const isLastMessage = list.props.data?.[index + 1] === BOTTOM_SPACER_ROW;
  if (isGlass && isLastMessage) {
    // A composer with a glass effect overlaps the list. Scroll to the end, so that the composer
    // does not cover the last message.
    await list.scrollToEnd({ animated: false });
  } else {
    await list.scrollToIndex({ index, viewPosition: 0.5, animated: false });
  }
}
