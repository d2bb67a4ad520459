import { getContacts, setContacts, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { closeDatabase, MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { reconcileAllContactsPending, reconcileContactPendingById } from '.';

const say = (id: string, createdAt: number, role: LocalMessage['role'], action: object) =>
  ({ id, role, createdAt, content: JSON.stringify(action) }) satisfies LocalMessage;
const packet = (id: string, createdAt: number, status: string) =>
  say(id, createdAt, 'assistant', { type: 'red_packet', status });
const transfer = say('transfer', 1000, 'assistant', { type: 'transfer', status: 'pending' });
const words = (count: number) =>
  Array.from({ length: count }, (_, i) =>
    say(`u${i}`, 1001 + i, 'user', { type: 'text', content: 'Hi' }),
  );

const getRole = (id = 'role') => getContacts().find((contact) => contact.id === id)!;
const idsOf = (messages: LocalMessage[] = []) => messages.map(({ id }) => id);

beforeEach(async () => {
  await createTestDatabase();
  setContacts(() => [{ id: 'role', name: 'Mio' }]);
});

it('finds unopened red packets, and removes opened ones', async () => {
  const opened = packet('opened', 1, 'issued');
  updateRole('role', { pendingRedPacketMessages: [opened] });
  await MessageRepository.insertBatch('role', [
    packet('opened', 1, 'claimed'),
    packet('new', 2, 'issued'),
    packet('newer', 3, 'issued'),
  ]);
  const isDone = reconcileContactPendingById('role');
  updateRole('role', { name: 'Mia' });
  await isDone;
  expect(idsOf(getRole().pendingRedPacketMessages)).toEqual(['new', 'newer']);
  expect(getRole().name).toBe('Mia');

  const before = getContacts();
  await reconcileAllContactsPending();
  expect(getContacts()).toBe(before);
});

it('keeps all red packets while the database is closed', async () => {
  await MessageRepository.insert('role', packet('new', 1, 'issued'));
  updateRole('role', { pendingRedPacketMessages: [packet('new', 1, 'issued')] });
  await closeDatabase();
  await reconcileAllContactsPending();
  expect(idsOf(getRole().pendingRedPacketMessages)).toEqual(['new']);
});

it('keeps a red packet that arrives while the chat is read', async () => {
  const isDone = reconcileContactPendingById('role');
  updateRole('role', { pendingRedPacketMessages: [packet('fresh', 1, 'issued')] });
  await isDone;
  expect(idsOf(getRole().pendingRedPacketMessages)).toEqual(['fresh']);
});

test.each([
  [30, ['transfer']],
  [31, []],
])('after %s messages of the user, the pending transfers are %j', async (count, waiting) => {
  updateRole('role', { pendingTransferMessages: [transfer] });
  await MessageRepository.insertBatch('role', [transfer, ...words(count)]);
  await reconcileAllContactsPending();
  expect(idsOf(getRole().pendingTransferMessages)).toEqual(waiting);
});
