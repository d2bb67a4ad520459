import { act, render } from '@testing-library/react-native';
import { atomStore, pendingGroupMentionTextAtom, setContacts, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import type { MessageContextValue } from '../../message/MessageContext';
import { GroupMessageRow } from './GroupMessageRow';

const mockOnRender = jest.fn<void, [MessageContextValue]>();
jest.mock('../../message/role/OtherMessage', () => {
  const { useMessageContext } = jest.requireActual('../../message/MessageContext');
  return {
    OtherMessage: () => {
      mockOnRender(useMessageContext());
      return null;
    },
  };
});
jest.mock('@/platform/audio', () => ({}));
jest.mock('expo-router', () => ({}));

const message: LocalMessage = {
  id: 'm',
  role: 'assistant',
  content: JSON.stringify({ type: 'text', content: 'Hi', groupSenderId: 'mika' }),
  createdAt: 1,
};
const props = {
  message,
  unread: false,
  resendMessage: jest.fn(),
  deleteMessage: jest.fn(),
  cid: 'room',
  groupInfo: { id: 'room', title: 'Tea', type: 'GROUP' },
  onNudgeMember: jest.fn(),
} as const;

test('a row re-renders only when its member changes, and nudges and mentions this member', () => {
  setContacts(() => [{ id: 'mika', name: 'Mika' }]);
  render(<GroupMessageRow {...props} />);
  act(() => updateRole('mika', { lastMessageTime: 5 }));
  expect(mockOnRender).toHaveBeenCalledTimes(1);

  act(() => updateRole('mika', { name: 'Mika Sato' }));
  expect(mockOnRender).toHaveBeenCalledTimes(2);
  const row = mockOnRender.mock.lastCall![0];
  const mika = expect.objectContaining({ id: 'mika', name: 'Mika Sato', cid: 'room' });
  expect(row.contact).toEqual(mika);
  row.handleSendTap!({ type: 'tap' });
  expect(props.onNudgeMember).toHaveBeenCalledWith({ type: 'tap' }, mika);
  row.onMentionContact!(row.contact!);
  expect(atomStore.get(pendingGroupMentionTextAtom)).toBe('@Mika Sato ');
});
