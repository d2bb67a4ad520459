import { renderHook } from '@testing-library/react-native';
import type { Contact, LocalMessage } from '@/model';
import { addUnreadCount, getUnreadCount } from '@/roles/unread';
import { useMarkChatAsReadOnFocus } from '../effects/useMarkChatAsReadOnFocus';
import { useUnreadDivider } from './useUnreadDivider';

let mockIsFocused = true;
jest.mock('expo-router', () => ({
  useFocusEffect(effect: () => (() => void) | undefined) {
    const isFocused = mockIsFocused;
    const { useEffect } = jest.requireActual<typeof import('react')>('react');
    useEffect(() => (isFocused ? effect() : undefined), [effect, isFocused]);
  },
}));

const role: Contact = { id: 'role', name: 'Mio' };
const createMessages = (ids: string[]) =>
  ids.map((id, createdAt): LocalMessage => ({
    id,
    role: 'assistant',
    content: '{"type":"text","content":"Hi"}',
    createdAt,
  }));

it('shows the divider when the chat opens, and marks messages as read that arrived below another screen', () => {
  addUnreadCount('role', 2);
  let messages = createMessages(['a', 'b', 'c']);
  const chat = renderHook(() => {
    const id = useUnreadDivider('role', messages);
    useMarkChatAsReadOnFocus(role);
    return id;
  });
  expect(chat.result.current).toBe('b');
  expect(getUnreadCount('role')).toBe(0);

  messages = createMessages(['a', 'b', 'c', 'new']);
  chat.rerender({});
  expect(chat.result.current).toBe('b');

  mockIsFocused = false;
  chat.rerender({});
  addUnreadCount('role', 1);
  mockIsFocused = true;
  chat.rerender({});
  expect(chat.result.current).toBeUndefined();
  expect(getUnreadCount('role')).toBe(0);
});
