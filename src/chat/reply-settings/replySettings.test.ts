import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { getReplySettings, saveReplySetting } from './replySettings';

jest.mock('expo-router', () => ({ router: {} }));

const PUT = 'PUT /v1/bot/bot';
const role: Contact = { id: 'role', name: 'Noa', serverId: 'bot', allowTransfer: true };
const getRole = () => getContacts()[0]!;

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => [role]);
});

test.each([
  ['accepts it', { body: { id: 'bot' } }, false, 0],
  ['has deleted the role', { status: 410 }, true, 1],
  ['is down', { status: 503 }, true, 1],
  ['refuses it with a message', { status: 409, body: { message: 'Too late' } }, true, 1],
])(
  'a setting changes immediately, also if the server %s',
  async (_, answer, finalValue, toastCount) => {
    mockApi({ [PUT]: answer });
    const saving = saveReplySetting(role, 'allowTransfer', false);
    expect(getRole().allowTransfer).toBe(false);
    await saving;
    expect(getRole().allowTransfer).toBe(finalValue);
    expect(toast.error).toHaveBeenCalledTimes(toastCount);
  },
);

test('reads the defaults of settings that the role lacks', () => {
  expect(getReplySettings({ id: 'role', name: 'Noa', disableSticker: true })).toEqual({
    stickersFrequency: 'never',
    pokeFrequency: 'always',
    momentFrequency: 'sometimes',
    disableActionDescription: true,
    allowTransfer: true,
    languageCode: 'zh-TW',
    msgRange: undefined,
  });
});
