import { act, renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import type { ChatLayout } from '../layout/useChatLayout';
import type { MessageListProps } from './messageListTypes';
import { useListScrolling } from './useListScrolling';
import { useStayAtEnd } from './useStayAtEnd';

const rows = ['a', 'b', 'c'].map((id, createdAt): LocalMessage => ({
  id,
  role: 'user',
  content: id,
  createdAt,
}));
const waitForFrames = () => act(() => new Promise((resolve) => setTimeout(resolve, 150)));

function open(targetId?: string, contentHeight = 2000) {
  const scrollToIndex = jest.fn(async (_: { index: number }) => {});
  const scrollToEnd = jest.fn();
  const list = {
    current: {
      scrollToIndex,
      scrollToEnd,
      getAbsoluteLastScrollOffset: () => 0,
      getFirstItemOffset: () => 0,
      getChildContainerDimensions: () => ({ width: 390, height: contentHeight }),
      getWindowSize: () => ({ width: 390, height: 600 }),
    },
  } as unknown as ChatLayout['list'];
  const { result } = renderHook(() => {
    const autoScroller = useStayAtEnd(list);
    const scrolling = useListScrolling({
      chat: { messages: rows, hasMore: true, isInitialLoading: false } as MessageListProps['chat'],
      layout: { list, isGlass: false, ...autoScroller } as ChatLayout,
      targetId,
      rows,
      isOpenedAtOldPage: false,
      isPainted: true,
      bottomSpace: 0,
    });
    return { ...autoScroller, ...scrolling };
  });
  const measureRows = () => act(() => result.current.scrollProps.onContentSizeChange());
  return { result, measureRows, scrollToIndex, scrollToEnd };
}

test('scrolls to the message before highlighting it and loading further pages', async () => {
  const { result, measureRows, scrollToIndex } = open('b');
  const load = jest.fn();
  result.current.loadAfterJump('older', () => load());
  result.current.loadAfterJump('older', () => load());
  await waitForFrames();
  expect(scrollToIndex).not.toHaveBeenCalled();

  measureRows();
  await waitForFrames();
  expect(scrollToIndex.mock.calls.map(([{ index }]) => index)).toEqual([1, 1]);
  expect(result.current.highlightedId).toBe('b');
  expect(load).toHaveBeenCalledTimes(1);
  result.current.loadAfterJump('older', load);
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([
  ['scrolls to the end if the chat fits the screen', 500, 1],
  ['stays in place if the reader is further up', 2000, 0],
])('when a panel opens later, the list %s', async (_, height, scrolls) => {
  const { result, measureRows, scrollToEnd } = open('b', height);
  measureRows();
  result.current.stayAtEnd();
  expect(scrollToEnd).not.toHaveBeenCalled();
  await waitForFrames();
  result.current.stayAtEnd();
  expect(scrollToEnd).toHaveBeenCalledTimes(scrolls);
});

test.each([['gone'], [undefined]])(
  'with the target %s, which is not loaded, the list opens as usual',
  async (id) => {
    const { result, scrollToIndex } = open(id);
    await waitForFrames();
    const load = jest.fn();
    result.current.loadAfterJump('older', load);
    expect(load).toHaveBeenCalledTimes(1);
    expect(scrollToIndex).not.toHaveBeenCalled();
  },
);
