import { act, renderHook } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import type { ChatDock } from '../dock/useChatDock';
import { useOpenAtMessage } from './useOpenAtMessage';

const rows = ['a', 'b', 'c'].map((id, createdAt): LocalMessage => ({
  id,
  role: 'user',
  content: id,
  createdAt,
}));
const frames = () => act(() => new Promise((resolve) => setTimeout(resolve, 150)));

function open(targetId?: string) {
  const scrollToIndex = jest.fn(async (_: { index: number }) => {});
  const dock = {
    list: { current: { scrollToIndex } },
    isGlass: false,
    leaveEnd: jest.fn(),
  } as unknown as Pick<ChatDock, 'list' | 'isGlass' | 'leaveEnd'>;
  const { result } = renderHook(useOpenAtMessage, {
    initialProps: { targetId, rows, isLoading: false, dock },
  });
  return { result, scrollToIndex };
}

test('the message is brought into view before it is marked and pages are loaded', async () => {
  const { result, scrollToIndex } = open('b');
  const load = jest.fn();
  result.current.whenStill(load);
  await frames();
  expect(scrollToIndex).not.toHaveBeenCalled();

  act(() => result.current.onContentSizeChange());
  await frames();
  expect(scrollToIndex.mock.calls.map(([{ index }]) => index)).toEqual([1, 1]);
  expect(result.current.markedId).toBe('b');
  expect(load).toHaveBeenCalledTimes(1);
  result.current.whenStill(load);
  expect(load).toHaveBeenCalledTimes(2);
});

test.each([['gone'], [undefined]])('without the message %s the list opens as usual', async (id) => {
  const { result, scrollToIndex } = open(id);
  await frames();
  const load = jest.fn();
  result.current.whenStill(load);
  expect(load).toHaveBeenCalledTimes(1);
  expect(scrollToIndex).not.toHaveBeenCalled();
});
