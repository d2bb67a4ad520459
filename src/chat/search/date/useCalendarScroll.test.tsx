import { act, renderHook } from '@testing-library/react-native';
import { buildChatCalendarMonths } from '../content/buildChatCalendarMonths';
import { useCalendarScroll } from './useCalendarScroll';

const mockListeners = new Set<() => void>();
const mockNavigation = {
  addListener: (_: 'focus', listener: () => void) => {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
};
jest.mock('expo-router', () => ({ useNavigation: () => mockNavigation }));

test('a press does not scroll the calendar, which shows the pressed week when the user returns', () => {
  const day = { dateKey: '2024-01-15', messageId: 'm', timestamp: +new Date('2024-01-15T12:00') };
  const months = buildChatCalendarMonths([day], +new Date(2024, 5, 10));
  const scrollToOffset = jest.fn();
  const { result, rerender } = renderHook((key?: string) => useCalendarScroll(months, key), {
    initialProps: undefined,
  });
  Object.assign(result.current.list, { current: { scrollToOffset, scrollToEnd: jest.fn() } });
  act(() => result.current.onContentSizeChange());

  rerender(day.dateKey);
  expect(scrollToOffset).not.toHaveBeenCalled();
  act(() => mockListeners.forEach((listener) => listener()));
  expect(scrollToOffset).toHaveBeenCalledWith({ offset: expect.any(Number), animated: false });
});
