/*
 * Checks which row ids are written to the list element, first on mount and then after scrolling.
 */
import { renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import type { ChatLayout } from '../layout/useChatLayout';
import { useScreenReaderOrder } from './useScreenReaderOrder';

// Outside browsers, the hook returns before it touches the list.
jest.mock('@/platform/device', () => ({ isWeb: true }));

const rows = Array.from({ length: 2000 }, (_, i): LocalMessage => ({
  id: `m${i}`,
  role: 'user',
  content: '',
  createdAt: i,
}));

test('screen readers get the order of the rows around the visible ones', () => {
  const setAttribute = jest.fn<void, [string, string]>();
  const getFirstVisibleIndex = jest.fn(() => 1990);
  const list = { getFirstVisibleIndex, getScrollableNode: () => ({ setAttribute }) };
  const ref = { current: list } as unknown as ChatLayout['list'];
  const { result } = renderHook(() => useScreenReaderOrder(ref, rows));
  const getOrder = () => setAttribute.mock.lastCall![1].split(' ');
  // Row 1990 is in block 39, so the range starts one block earlier, at 38 * 50 = 1900, and is cut
  // off at row 2000.
  expect(getOrder()).toEqual(rows.slice(-100).map(({ id }) => id));

  getFirstVisibleIndex.mockReturnValue(1000);
  result.current();
  // The range still starts at 950, so this second call must not write the attribute again.
  result.current();
  expect(setAttribute).toHaveBeenCalledTimes(2);
  expect(getOrder()).toEqual(rows.slice(950, 1150).map(({ id }) => id));
});
