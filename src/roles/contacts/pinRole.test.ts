import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { serveApi } from '@/session/testing';
import { setRolePinned } from './pinRole';

jest.mock('expo-router', () => ({ router: {} }));

const role: Contact = { id: 'mika', name: 'Mika', serverId: 'bot' };
const isPinned = () => !!getContacts()[0]!.pinned;

beforeEach(() => setContacts(() => [role]));

test('a pin shows at once, and goes when the server does not take it', async () => {
  serveApi({ 'POST /v1/bot/pin': { status: 503 } });
  const end = setRolePinned(role, true);
  expect(isPinned()).toBe(true);
  await end;
  expect(getContacts()).toEqual([role]);
  expect(toast.error).toHaveBeenCalledTimes(1);
});

test.each([
  ['counts, also when an earlier one fails', { body: { success: true } }, [{ pinned: false }]],
  ['leads back to what the server has when it fails, too', { status: 503 }, [role]],
])('the last of several quick choices %s', async (_, unpinned, roles) => {
  const calls = serveApi({
    'POST /v1/bot/pin': { status: 503 },
    'POST /v1/bot/unpin': unpinned,
  });
  await Promise.all([setRolePinned(role, true), setRolePinned(getContacts()[0]!, false)]);
  expect(calls).toEqual(['POST /v1/bot/pin', 'POST /v1/bot/unpin']);
  expect(getContacts()).toMatchObject(roles);
  expect(isPinned()).toBe(false);
});
