import { logger } from '@/core/diagnostics';
import {
  momentsAtom,
  getContacts,
  setContacts,
  atomStore,
  SyncStorage,
  unreadAtom,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type MomentItem } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { createTestDatabase } from '@/store/db/testing';
import { deleteContact } from './deleteContact';

jest.mock('expo-router', () => ({ router: {} }));
jest.spyOn(logger, 'log').mockImplementation();

const DELETE_REQUEST = 'DELETE /v1/bot/bot-1';
const mika: Contact = { id: 'mika', name: 'Mika', serverId: 'bot-1' };
const moment = (userId: string) =>
  ({ id: userId, userId, likes: ['mika', 'kit'], comments: [{ userId: 'mika' }] }) as MomentItem;

beforeEach(async () => {
  await createTestDatabase();
  jest.clearAllMocks();
  setContacts(() => [mika, { id: 'kit', name: 'Kit' }]);
  atomStore.set(momentsAtom, [moment('mika'), moment('kit')]);
  atomStore.set(unreadAtom, [{ contactId: 'mika', count: 2 }]);
  SyncStorage.setItem('action_rate_limit_mika', '{}');
});

test.each([
  ['the server deletes the role', mika, { body: { success: true } }, [DELETE_REQUEST]],
  ['the role is already deleted on the server', mika, { status: 410 }, [DELETE_REQUEST]],
  ['the role was never on the server', { ...mika, serverId: undefined }, {}, []],
])('a role and its data are deleted if %s', async (_, contact, reply, calls) => {
  const requests = mockApi({ [DELETE_REQUEST]: reply });
  await deleteContact(contact);

  expect(requests).toEqual(calls);
  expect(getContacts().map(({ id }) => id)).toEqual(['kit']);
  expect(atomStore.get(unreadAtom)).toEqual([]);
  expect(atomStore.get(momentsAtom)).toMatchObject([{ id: 'kit', likes: ['kit'], comments: [] }]);
  expect(SyncStorage.getItem('action_rate_limit_mika')).toBeNull();
  expect(toast.success).toHaveBeenCalledTimes(1);
});

test('the remaining data of a role is deleted even if one step fails', async () => {
  expectLogs('[messages] deleteContact');
  mockApi({ [DELETE_REQUEST]: { body: { success: true } } });
  const unsubscribe = atomStore.sub(unreadAtom, () => {
    throw new Error('broken listener');
  });
  await deleteContact(mika);
  unsubscribe();
  expect(getContacts().map(({ id }) => id)).toEqual(['kit']);
  expect(atomStore.get(momentsAtom)).toMatchObject([{ id: 'kit' }]);
  expect(toast.success).toHaveBeenCalledTimes(1);
});

test.each([
  ['cannot be reached', { status: 0 }],
  ['responds with an error', { status: 503 }],
])('a role and its data are kept if the server %s', async (_, reply) => {
  mockApi({ [DELETE_REQUEST]: reply });
  await deleteContact(mika);
  expect(getContacts()).toContain(mika);
  expect(atomStore.get(momentsAtom)).toHaveLength(2);
  expect(SyncStorage.getItem('action_rate_limit_mika')).toBe('{}');
  expect(toast.success).not.toHaveBeenCalled();
  expect(toast.error).toHaveBeenCalledTimes(1);
});

test('deleting the official assistant keeps all roles and marks the announcements as read', async () => {
  const requests = mockApi({});
  const assistant = { id: OFFICIAL_ASSISTANT_ID, name: 'Helper' };
  setContacts((contacts) => [assistant, ...contacts]);
  atomStore.set(unreadAtom, [{ contactId: OFFICIAL_ASSISTANT_ID, count: 3 }]);
  await deleteContact(assistant);
  expect(requests).toEqual([]);
  expect(getContacts()).toHaveLength(2);
  expect(atomStore.get(unreadAtom)).toEqual([]);
  expect(atomStore.get(momentsAtom)).toHaveLength(2);
  const readAt = SyncStorage.getItem('official_announcements_last_read_at');
  expect(Date.now() - Number(readAt)).toBeLessThan(10_000);
});
