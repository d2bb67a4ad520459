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

test.each([
  ['the last one counts', [true, true], 'ind'],
  ['a refused last one leaves the one before', [true, false], 'en'],
  ['refused ones leave what was there', [false, false], undefined],
])('of two quick choices %s', async (_, answers, kept) => {
  const heard: unknown[] = [];
  serveApi({
    async [PUT](data) {
      heard.push(JSON.parse(data as string).languageCode);
      return answers[heard.length - 1] ? { body: { id: 'bot' } } : { status: 503 };
    },
  });
  const first = saveReplySetting(getRole(), 'languageCode', 'en');
  const second = saveReplySetting(getRole(), 'languageCode', 'ind');
  await first;
  expect(getRole().languageCode).toBe('ind');
  await second;
  expect(heard).toHaveLength(2);
  expect(getRole().languageCode).toBe(kept);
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
