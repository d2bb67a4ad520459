import { useMemo, useRef, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { isWeb } from '@/platform/device';
import type { MessageListRef } from './messageListRef';

/** So many points above it still count as the end. */
const NEAR_END = 24;

/** After a change the list may move by itself for so long, also on a slow phone. */
const SETTLING_MS = 2000;

/**
 * The end of the list stays in view when the list gets lower: for a longer text, a panel or the
 * keyboard. Whoever reads further up stays there. Only a reader leaves the end: it is out of reach
 * as well while the list is on its way there, and when new rows get their height late.
 */
export function useStayAtEnd(list: RefObject<MessageListRef | null>) {
  const isAtEnd = useRef(true);
  const known = useRef({ offset: 0, height: 0 });
  const isByHand = useRef(false);
  const changedAt = useRef(-Infinity);
  return useMemo(() => {
    const goToEnd = (animated: boolean) => {
      // Until a hand moves it again, the list moves by itself.
      isByHand.current = false;
      changedAt.current = performance.now();
      if (isAtEnd.current) void list.current?.scrollToEnd({ animated });
    };
    /**
     * In browsers the list itself moves up too, to make good for rows that it measured anew. Screen
     * readers and the search in a page move it without a hand, but hardly at such a moment.
     */
    const isReaders = () => isByHand.current || performance.now() - changedAt.current > SETTLING_MS;
    return {
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        const offset = nativeEvent.contentOffset.y;
        const { height } = nativeEvent.contentSize;
        const window = nativeEvent.layoutMeasurement.height;
        // A browser's list has no place while another screen lies above the chat.
        if (window === 0) return;
        const before = known.current;
        known.current = { offset, height };
        // Rows that turn out lower take the offset along.
        const hasMovedUp = offset < before.offset - Math.max(0, before.height - height);
        if (height - offset - window <= NEAR_END) isAtEnd.current = true;
        else if (isWeb ? isReaders() : hasMovedUp) isAtEnd.current = false;
      },
      /** Browsers say what the reader does. */
      noteHand() {
        isByHand.current = true;
      },
      /** The chat opens further up; from there on the reader's own place counts. */
      leaveEnd() {
        isAtEnd.current = false;
      },
      /** A list that has not moved never tells its place. */
      notePlace(contentHeight: number) {
        if (!list.current) return;
        const offset = list.current.getAbsoluteLastScrollOffset();
        const left = contentHeight - offset - list.current.getWindowSize().height;
        isAtEnd.current = left <= NEAR_END;
      },
      /** Wherever the reader was. */
      returnToEnd() {
        isAtEnd.current = true;
        goToEnd(false);
      },
      stayAtEnd: () => goToEnd(false),
      /** A row has grown, such as by its translation. */
      followGrowth: goToEnd,
    };
  }, [list]);
}
