import { act, renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { useSheetContentDragHandling } from './useSheetContentDragHandling';

/** A touch on a scroll view that is 100 points high. */
const touchScrollView = (scrollHeight: number) =>
  ({
    target: { tagName: 'RN:RCTScrollView', scrollHeight, clientHeight: 100 },
  }) as unknown as GestureResponderEvent;

test.each(['onTouchEnd', 'onTouchCancel'] as const)(
  'while the finger is on a list that scrolls, it does not drag the sheet, until %s',
  (endEvent) => {
    const { result } = renderHook(() =>
      useSheetContentDragHandling({ current: null }, { current: null }),
    );
    act(() => result.current.onTouchStart?.(touchScrollView(100)));
    expect(result.current.isOnList).toBe(false);
    act(() => result.current.onTouchStart?.(touchScrollView(300)));
    expect(result.current.isOnList).toBe(true);
    act(() => result.current[endEvent]?.(touchScrollView(300)));
    expect(result.current.isOnList).toBe(false);
  },
);
