import { renderHook } from '@testing-library/react-native';
import type { MessageListRef } from './MessageListRef';
import { useMessageListDragHandlers } from './useMessageListDragHandlers';

jest.mock('@/core/app', () => ({ isAndroid: true, isIos: false }));

test.each([
  ['a list whose messages are all visible counts as reaching the end', 500, 1],
  ['a list that can scroll changes nothing', 700, 0],
])('on Android, touching %s', (_, contentHeight, calls) => {
  const current = {
    getFirstItemOffset: () => 0,
    getChildContainerDimensions: () => ({ width: 390, height: contentHeight }),
    getWindowSize: () => ({ width: 390, height: 600 }),
  } as MessageListRef;
  const onReachEnd = jest.fn();
  const { result } = renderHook(() =>
    useMessageListDragHandlers({ list: { current }, onReachEnd, hasMore: false }),
  );
  result.current.onTouchStart?.();
  expect(onReachEnd).toHaveBeenCalledTimes(calls);
});
