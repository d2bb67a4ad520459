import { act, renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { useSheetPointer } from './useSheetPointer';

const touch = (scrollHeight: number) =>
  ({
    target: { tagName: 'RN:RCTScrollView', scrollHeight, clientHeight: 100 },
  }) as unknown as GestureResponderEvent;

test.each(['onTouchEnd', 'onTouchCancel'] as const)(
  'a list keeps the sheet still until the finger has gone: %s',
  (end) => {
    const { result } = renderHook(() => useSheetPointer({ current: null }, { current: null }));
    act(() => result.current.onTouchStart?.(touch(100)));
    expect(result.current.isOnList).toBe(false);
    act(() => result.current.onTouchStart?.(touch(300)));
    expect(result.current.isOnList).toBe(true);
    // A gesture that is let in later hears nothing of a finger that is down already.
    act(() => result.current[end]?.(touch(300)));
    expect(result.current.isOnList).toBe(false);
  },
);
