/*
 * Drives the jump to a message against a fake list and checks where it scrolls, when the list
 * stays hidden and when the highlight ends. Each test calls `jumpToTarget` by hand, as the real
 * list would after measuring its first rows. The recorded scroll calls then show how often the
 * loop ran.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import type { MessageListRef } from './MessageListRef';
import { BOTTOM_SPACER_ROW } from './messageRows';
import { useOpenChatAtMessage } from './useOpenChatAtMessage';

const createMessage = (id: string): LocalMessage => ({
  id,
  role: 'user',
  content: id,
  createdAt: 1,
});
const rows = ['a', 'b', 'c'].map(createMessage);

test.each([
  ['scrolls to the target', 'b', false, [1, 1], 0],
  ['scrolls to the last message', 'c', false, [2, 2], 0],
  ['scrolls to its end if the composer would cover the last message', 'c', true, [], 2],
])('the list %s before it is shown', async (_, targetId, isGlass, indexes, scrollsToEnd) => {
  const scrollToIndex = jest.fn<Promise<void>, [{ index: number }]>().mockResolvedValue();
  // The loop must swallow this first failure and scroll again, hence two calls in the last case.
  const scrollToEnd = jest.fn<Promise<void>, []>().mockRejectedValueOnce(new Error('Not measured'));
  // The spacer must directly follow "c", because the hook compares the next row with this object
  // to recognize the last message.
  const data = [...rows, BOTTOM_SPACER_ROW];
  const list = { current: { scrollToIndex, scrollToEnd, props: { data } } as never };
  const { result } = renderHook(() => useOpenChatAtMessage({ list, rows, targetId, isGlass }));
  expect(result.current).toMatchObject({ isJumping: true, highlightedId: undefined });
  expect(scrollToIndex).not.toHaveBeenCalled();

  await act(() => result.current.jumpToTarget());
  expect(scrollToIndex.mock.calls.map(([{ index }]) => index)).toEqual(indexes);
  expect(scrollToEnd).toHaveBeenCalledTimes(scrollsToEnd);
  expect(result.current).toMatchObject({ isJumping: false, highlightedId: targetId });

  // This must outlast `HIGHLIGHT_MS`, whose timeout removes the highlight.
  await act(() => new Promise((resolve) => setTimeout(resolve, 1100)));
  expect(result.current).toMatchObject({ isJumping: false, highlightedId: undefined });
});

test('the list scrolls again if fetched messages move the target while the list scrolls', async () => {
  const props = { data: rows };
  const scrollToIndex = jest.fn(async (_: { index: number }) => {
    // Jest records a call before running it, so the data changes during the second scroll. "b"
    // moves from index 1 to 2, which forces a third scroll.
    if (scrollToIndex.mock.calls.length === 2) props.data = [createMessage('new'), ...rows];
  });
  const list = { current: { scrollToIndex, props } as never };
  const input = { list, rows, targetId: 'b', isGlass: false };
  const { result } = renderHook(() => useOpenChatAtMessage(input));
  await act(() => result.current.jumpToTarget());
  expect(scrollToIndex.mock.calls.map(([{ index }]) => index)).toEqual([1, 1, 2]);
  expect(result.current.highlightedId).toBe('b');
});

test.each([['gone'], [undefined]])(
  'with the target %s, which is not loaded, the list opens as usual',
  async (targetId) => {
    // The list has no `props`, so searching it for the target would throw. The hook must return
    // before that.
    const list = { current: {} as MessageListRef };
    const { result } = renderHook(() =>
      useOpenChatAtMessage({ list, rows, targetId, isGlass: false }),
    );
    await act(() => result.current.jumpToTarget());
    expect(result.current).toMatchObject({ isJumping: false, highlightedId: undefined });
  },
);
