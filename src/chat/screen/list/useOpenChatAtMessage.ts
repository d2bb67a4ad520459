import { useState, type RefObject } from 'react';
import type { LocalMessage } from '@/model';
import { FAKE_MESSAGE_FOR_BOTTOM_SPACER } from './endSpacerRow';
import { HIGHLIGHT_MS } from './HighlightedRow';
import type { MessageListRef } from './MessageListRef';

/**
 * While "jumping", the hidden list scrolls to a message. While "highlighted", the message flashes.
 * A chat that opens at its end begins with "done".
 */
type OpeningStage = 'jumping' | 'highlighted' | 'done';

const waitForNextFrame = () => new Promise(requestAnimationFrame);

const findRowIndex = (list: MessageListRef | null, messageId: string): number =>
  list?.props.data?.findIndex(({ id }) => id === messageId) ?? -1;

/** Rejects if the list has not measured its rows yet. */
async function scrollToRow(list: MessageListRef, index: number, isGlass: boolean): Promise<void> {
  const isLastMessage = list.props.data?.[index + 1] === FAKE_MESSAGE_FOR_BOTTOM_SPACER;
  if (isGlass && isLastMessage) {
    // A composer with a glass effect overlaps the list. Scroll to the end, so that the composer
    // does not cover the last message.
    await list.scrollToEnd({ animated: false });
  } else {
    await list.scrollToIndex({ index, viewPosition: 0.5, animated: false });
  }
}

interface OpenChatAtMessageInput {
  list: RefObject<MessageListRef | null>;
  /** The messages that are loaded when the list is mounted. */
  rows: LocalMessage[];
  /** Id of the message to scroll to. */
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
    /** Resolves to the index of the row to which the list has scrolled. Never rejects. */
    const scrollToTarget = async (): Promise<number> => {
      await waitForNextFrame();
      const index = findRowIndex(list.current, targetId);
      try {
        if (list.current) await scrollToRow(list.current, index, isGlass);
      } catch {
        // Ignore the error, because the list must be shown even if scrolling fails.
      }
      return index;
    };
    // Scroll twice, because at first, the heights of the rows are only estimated.
    await scrollToTarget();
    let index = await scrollToTarget();
    // Scroll again if messages from the server have moved the target in the meantime.
    while (findRowIndex(list.current, targetId) !== index) index = await scrollToTarget();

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
