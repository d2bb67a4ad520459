import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { serveApi } from '@/session/testing';
import { readReplySettings } from './readReplySettings';
import { saveReplySetting } from './saveReplySetting';

jest.mock('expo-router', () => ({ router: {} }));

const PUT = 'PUT /v1/bot/bot';
const role: Contact = { id: 'role', name: 'Noa', serverId: 'bot', allowTransfer: true };
const getRole = () => getContacts()[0]!;

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => [role]);
});

test.each([
  ['takes it', { body: { id: 'bot' } }, false, 0],
  ['has deleted the role', { status: 410 }, true, 1],
  ['is down', { status: 503 }, true, 1],
  ['says why not', { status: 409, body: { message: 'Too late' } }, true, 1],
])('a choice shows at once, and stays if the server %s', async (_, answer, isAllowed, messages) => {
  serveApi({ [PUT]: answer });
  const saving = saveReplySetting(role, 'allowTransfer', false);
  expect(getRole().allowTransfer).toBe(false);
  await saving;
  expect(getRole().allowTransfer).toBe(isAllowed);
  expect(toast.error).toHaveBeenCalledTimes(messages);
});

test('what is only shown by default is not stored', () => {
  expect(readReplySettings({ id: 'role', name: 'Noa', disableSticker: true })).toEqual({
    stickersFrequency: 'never',
    pokeFrequency: 'always',
    momentFrequency: 'sometimes',
    disableActionDescription: true,
    allowTransfer: true,
    languageCode: 'zh-TW',
    msgRange: undefined,
  });
});
