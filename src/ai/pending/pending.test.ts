import { changeRole, getContacts, setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { closeDatabase, MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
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
  await startFreshDatabase();
  setContacts(() => [{ id: 'role', name: 'Mio' }]);
});

it('finds the packets that nobody has opened, and forgets those that were', async () => {
  const opened = packet('opened', 1, 'issued');
  changeRole('role', { pendingRedPacketMessages: [opened] });
  await MessageRepository.insertBatch('role', [
    packet('opened', 1, 'claimed'),
    packet('new', 2, 'issued'),
    packet('newer', 3, 'issued'),
  ]);
  const isDone = reconcileContactPendingById('role');
  changeRole('role', { name: 'Mia' });
  await isDone;
  expect(idsOf(getRole().pendingRedPacketMessages)).toEqual(['new', 'newer']);
  expect(getRole().name).toBe('Mia');

  const before = getContacts();
  await reconcileAllContactsPending();
  expect(getContacts()).toBe(before);
});

it('takes no packet for opened while the database is closed', async () => {
  await MessageRepository.insert('role', packet('new', 1, 'issued'));
  changeRole('role', { pendingRedPacketMessages: [packet('new', 1, 'issued')] });
  await closeDatabase();
  await reconcileAllContactsPending();
  expect(idsOf(getRole().pendingRedPacketMessages)).toEqual(['new']);
});

it('keeps a packet that came while the chat was read', async () => {
  const isDone = reconcileContactPendingById('role');
  changeRole('role', { pendingRedPacketMessages: [packet('fresh', 1, 'issued')] });
  await isDone;
  expect(idsOf(getRole().pendingRedPacketMessages)).toEqual(['fresh']);
});

test.each([
  [30, ['transfer']],
  [31, []],
])('%s messages of the user after a transfer leave %j waiting', async (count, waiting) => {
  changeRole('role', { pendingTransferMessages: [transfer] });
  await MessageRepository.insertBatch('role', [transfer, ...words(count)]);
  await reconcileAllContactsPending();
  expect(idsOf(getRole().pendingTransferMessages)).toEqual(waiting);
});
