import { act, renderHook } from '@testing-library/react-native';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { serveApi } from '@/session/testing';
import { useReplyForm } from './useReplyForm';

jest.mock('expo-router', () => ({ router: {} }));

const PUT = 'PUT /v1/bot/bot';
const role: Contact = { id: 'role', name: 'Noa', serverId: 'bot', allowTransfer: true };

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => [role]);
});

test.each([
  ['takes it', { body: { id: 'bot' } }, false, 0],
  ['has deleted the role', { status: 410 }, true, 1],
  ['is down', { status: 503 }, true, 1],
  ['says why not', { status: 409, body: { message: 'Too late' } }, true, 1],
])('a choice holds once the server %s', async (_, answer, isAllowed, messages) => {
  serveApi({ [PUT]: answer });
  const { result } = renderHook(() => useReplyForm(role));
  await act(() => result.current.save('allowTransfer', false));
  expect(result.current.form.allowTransfer).toBe(isAllowed);
  expect(getContacts()[0]!.allowTransfer).toBe(isAllowed);
  expect(toast.error).toHaveBeenCalledTimes(messages);
});

test('a late answer does not undo a newer choice', async () => {
  let answerFirst = () => undefined as void;
  const first = new Promise<void>((resolve) => (answerFirst = resolve));
  serveApi({
    async [PUT](data) {
      if (JSON.parse(data as string).languageCode === 'en') await first;
      return { body: { id: 'bot' } };
    },
  });
  const { result } = renderHook(() => useReplyForm(role));
  await act(async () => {
    const early = result.current.save('languageCode', 'en');
    await result.current.save('languageCode', 'ind');
    answerFirst();
    await early;
  });
  expect(result.current.form.languageCode).toBe('ind');
  expect(getContacts()[0]!.languageCode).toBe('ind');
});

test('what is only shown by default is not stored', () => {
  setContacts(() => [{ id: 'role', name: 'Noa', disableSticker: true }]);
  const { result } = renderHook(() => useReplyForm(getContacts()[0]!));
  expect(result.current.form).toEqual({
    stickersFrequency: 'never',
    pokeFrequency: 'always',
    momentFrequency: 'sometimes',
    disableActionDescription: true,
    allowTransfer: true,
    languageCode: 'zh-TW',
    msgRange: undefined,
  });
  expect(getContacts()[0]).toEqual({ id: 'role', name: 'Noa', disableSticker: true });
});
