import { act, renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import type { ChatLayout } from '../layout/useChatLayout';
import { useOpenChatAtMessage } from './useOpenChatAtMessage';
import { useStayAtEnd } from './useStayAtEnd';

const rows = ['a', 'b', 'c'].map((id, createdAt): LocalMessage => ({
  id,
  role: 'user',
  content: id,
  createdAt,
}));
const waitForFrames = () => act(() => new Promise((resolve) => setTimeout(resolve, 150)));

function open(targetId?: string) {
  const scrollToIndex = jest.fn(async (_: { index: number }) => {});
  const scrollToEnd = jest.fn();
  const list = {
    current: {
      scrollToIndex,
      scrollToEnd,
      getAbsoluteLastScrollOffset: () => 0,
      getWindowSize: () => ({ width: 390, height: 600 }),
    },
  } as unknown as ChatLayout['list'];
  const { result } = renderHook(() => {
    const endFollower = useStayAtEnd(list);
    const dock = { list, isGlass: false, ...endFollower };
    return {
      ...endFollower,
      ...useOpenChatAtMessage({ targetId, rows, isLoading: false, layout: dock }),
    };
  });
  return { result, scrollToIndex, scrollToEnd };
}

test('scrolls to the message before highlighting it and loading further pages', async () => {
  const { result, scrollToIndex } = open('b');
  const load = jest.fn();
  result.current.loadAfterJump(load);
  await waitForFrames();
  expect(scrollToIndex).not.toHaveBeenCalled();

  act(() => result.current.onContentSizeChange(2000));
  await waitForFrames();
  expect(scrollToIndex.mock.calls.map(([{ index }]) => index)).toEqual([1, 1]);
  expect(result.current.highlightedId).toBe('b');
  expect(load).toHaveBeenCalledTimes(1);
  result.current.loadAfterJump(load);
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([
  ['scrolls to the end if the chat fits the screen', 500, 1],
  ['stays in place if the reader is further up', 2000, 0],
])('when a panel opens later, the list %s', async (_, height, scrolls) => {
  const { result, scrollToEnd } = open('b');
  act(() => result.current.onContentSizeChange(height));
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
    result.current.loadAfterJump(load);
    expect(load).toHaveBeenCalledTimes(1);
    expect(scrollToIndex).not.toHaveBeenCalled();
  },
);
