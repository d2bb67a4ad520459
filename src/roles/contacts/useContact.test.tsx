import { act, renderHook } from '@testing-library/react-native';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { atomStore, getContacts, momentsAtom, setContacts } from '@/core/state';
import type { Contact, LocalMessage, MomentItem } from '@/model';
import { useContact } from './useContact';

const messages = (...ids: number[]): LocalMessage[] =>
  ids.map((id) => ({ id: String(id), role: 'assistant', content: '', createdAt: id }));
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, i) => from + i);
const getIds = (list?: LocalMessage[]) => list?.map(({ id }) => Number(id));

const open = (fields: Partial<Contact> = {}) => {
  setContacts(() => [
    { id: 'a', name: 'A', ...fields },
    { id: 'b', name: 'B' },
  ]);
  return renderHook(() => useContact('a')).result;
};

it('keeps only the newest pending messages', () => {
  const result = open({ pendingTransferMessages: messages(...range(1, 9)) });
  const { updateContactPendingTransfers: update } = result.current;
  act(() => {
    update({ type: 'add', addPendingTransferMessages: messages(9, 10, 11, 12) });
    update({ type: 'delete', deletePendingTransferMessages: [] });
  });
  expect(getIds(result.current.contact?.pendingTransferMessages)).toEqual(range(3, 12));
  act(() => update({ type: 'delete', deletePendingTransferMessages: messages(4, 99) }));
  expect(getIds(result.current.contact?.pendingTransferMessages)).toEqual([3, ...range(5, 12)]);

  const { updateContactPendingRedPackets: updateRedPackets } = result.current;
  act(() =>
    updateRedPackets({ type: 'add', addPendingRedPacketMessages: messages(...range(1, 60)) }),
  );
  expect(getIds(result.current.contact?.pendingRedPacketMessages)).toEqual(range(11, 60));
  act(() => updateRedPackets({ type: 'clear' }));
  expect(result.current.contact?.pendingRedPacketMessages).toEqual([]);
});

it('changes one field of one role, and is not affected by later changes of the value', () => {
  const result = open();
  const backgrounds = ['x'];
  act(() => {
    result.current.updateContact('backgrounds', backgrounds);
    result.current.updateContact('name', 'Bo', 'b');
  });
  backgrounds.push('y');
  expect(getContacts()).toEqual([
    { id: 'a', name: 'A', backgrounds: ['x'] },
    { id: 'b', name: 'Bo' },
  ]);
});

it("clears the preview without changing the chat's position", () => {
  const result = open({ lastMessage: 'hi', lastMessageTime: 5, lastMessageType: 'text' });
  act(() => result.current.clearContactLastMessage());
  expect(result.current.contact).toEqual({
    id: 'a',
    name: 'A',
    lastMessage: '',
    lastMessageTime: 5,
  });
});

it('likes a moment only once', () => {
  atomStore.set(momentsAtom, [{ id: 'm', likes: ['u'] } as MomentItem]);
  const result = open();
  act(() => {
    result.current.likeMoment('m');
    result.current.likeMoment('m', 'a');
  });
  expect(atomStore.get(momentsAtom)[0]!.likes).toEqual(['u', 'a']);
});

it('adds no moment for a session that has ended', () => {
  atomStore.set(momentsAtom, []);
  const result = open();
  abortAllRunningTasksOfSession();
  act(() => result.current.addMoment({ id: 'late' } as MomentItem));
  expect(atomStore.get(momentsAtom)).toEqual([]);
});
