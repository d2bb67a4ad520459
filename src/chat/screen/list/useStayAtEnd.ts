import { useMemo, useRef, type RefObject } from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { MessageListRef } from './messageListRef';

/** So many points above it still count as the end. */
const NEAR_END = 24;

/**
 * The end of the list stays in view when the list gets lower: for a longer text, a panel or the
 * keyboard. Whoever reads further up stays there.
 */
export function useStayAtEnd(list: RefObject<MessageListRef | null>) {
  const isAtEnd = useRef(true);
  return useMemo(
    () => ({
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        const left = contentSize.height - contentOffset.y - layoutMeasurement.height;
        isAtEnd.current = left <= NEAR_END;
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
      stayAtEnd() {
        if (isAtEnd.current) list.current?.scrollToEnd({ animated: false });
      },
      /** A row has grown, such as by its translation. */
      followGrowth(animated: boolean) {
        if (isAtEnd.current) list.current?.scrollToEnd({ animated });
      },
    }),
    [list],
  );
}
