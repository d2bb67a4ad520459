import { act, renderHook } from '@testing-library/react-native';
import { atomStore, unreadAtom, unreadDividerCountAtom } from '@/core/state';
import { useUnread } from './useUnread';

beforeEach(() => {
  atomStore.set(unreadAtom, []);
  atomStore.set(unreadDividerCountAtom, {});
});

it('adds up unread messages', () => {
  const { result } = renderHook(useUnread);
  act(() => {
    result.current.addUnreadCount('a', 60);
    result.current.addUnreadCount('a', 30);
    result.current.addUnreadCount('b', 9);
  });
  expect(result.current.getUnreadCount('a')).toBe(90);
  expect(result.current.getTotalUnread()).toBe(99);
  act(() => result.current.addUnreadCount('b', 1));
  expect(result.current.getTotalUnread()).toBe('99+');
  act(() => {
    result.current.setUnreadCount('a', -3);
    result.current.setUnreadCount('b', 2);
  });
  expect(result.current.unread).toEqual([{ contactId: 'b', count: 2 }]);
});

it('stores the count for the divider when a chat opens', () => {
  atomStore.set(unreadAtom, [{ contactId: 'a', count: 2, firstMessageId: 'm' }]);
  const { result } = renderHook(useUnread);
  act(() => result.current.consumeUnread('a'));
  expect(result.current.unread).toEqual([]);
  expect(atomStore.get(unreadDividerCountAtom)).toEqual({ a: { count: 2, firstMessageId: 'm' } });
  act(() => result.current.consumeUnread('a'));
  expect(atomStore.get(unreadDividerCountAtom)).toEqual({});
});
