import { act, renderHook } from '@testing-library/react-native';
import { recordShownErrorText } from '@/core/api/showErrorToast';
import { useAssets } from '@/core/balance';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { peekRecalledMessageApi, SyncService } from '@/store/sync';
import { useRecalledMessageViewer } from './useRecalledMessageViewer';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => mockIsFocused }),
}));
let mockIsFocused = true;
jest.mock('@/core/balance', () => ({ useAssets: jest.fn() }));
jest.mock('@/store/sync', () => ({
  ...jest.requireActual('@/store/sync'),
  peekRecalledMessageApi: jest.fn(),
}));
const request = jest.mocked(peekRecalledMessageApi);
const refetch = jest.fn();
const setBalance = (balance: number) =>
  jest.mocked(useAssets).mockReturnValue({
    ...({} as ReturnType<typeof useAssets>),
    assets: { asset: { balance } },
    refetch,
  });

const recalled = (id: string, changes: Partial<LocalMessage> = {}): LocalMessage => ({
  id,
  role: 'assistant',
  content: '{"type":"text","content":"I miss you"}',
  createdAt: 1,
  isRecalled: true,
  syncStatus: 'synced',
  ...changes,
});
const contact = { id: 'chat', name: 'Noa', cid: 'cid' };

const start = (role: typeof contact | { id: string; name: string } = contact) =>
  renderHook(() =>
    useRecalledMessageViewer({ chatId: role.id, contact: role, setMessages: jest.fn() }),
  ).result;

beforeEach(() => {
  jest.clearAllMocks();
  localStorage.clear();
  setBalance(3);
  request.mockReset().mockResolvedValue(undefined);
});

it('shows the price once, charges once per message, and shows the messages', async () => {
  const peek = start();
  await act(() => peek.current.open(recalled('a')));
  expect(peek.current).toMatchObject({ isAsking: true, shown: undefined });
  act(() => peek.current.declinePrice());
  await act(() => peek.current.open(recalled('a')));
  expect(peek.current.isAsking).toBe(true);

  await act(async () => {
    await Promise.all([peek.current.confirmPrice(), peek.current.confirmPrice()]);
  });
  expect(request.mock.calls).toEqual([['cid', 'a']]);
  expect(peek.current).toMatchObject({ isAsking: false, isPaying: false, shown: { id: 'a' } });
  expect(refetch).toHaveBeenCalledTimes(1);

  act(() => peek.current.closeMessage());
  await act(() => peek.current.open(recalled('a')));
  await act(() => peek.current.open(recalled('b')));
  expect(peek.current.shown?.id).toBe('b');
  expect(request.mock.calls).toEqual([
    ['cid', 'a'],
    ['cid', 'b'],
  ]);
});

it('does not open a paid message if the user has left the screen', async () => {
  let resolveRequest = () => {};
  request.mockReturnValueOnce(
    new Promise((resolve) => (resolveRequest = () => resolve(undefined))),
  );
  const peek = start();
  await act(() => peek.current.open(recalled('a')));
  act(() => void peek.current.confirmPrice());
  mockIsFocused = false;
  await act(async () => resolveRequest());
  mockIsFocused = true;
  expect(peek.current.shown).toBeUndefined();
  await act(() => peek.current.open(recalled('a')));
  expect(peek.current.shown?.id).toBe('a');
  expect(request).toHaveBeenCalledTimes(1);
});

it('during a payment, payments in other chats wait, and further presses have no effect', async () => {
  let resolveRequest = () => {};
  request.mockReturnValueOnce(
    new Promise((resolve) => (resolveRequest = () => resolve(undefined))),
  );
  const other = start({ id: 'other', name: 'Ida', cid: 'other cid' });
  await act(() => other.current.open(recalled('b')));
  const first = start();
  await act(() => first.current.open(recalled('a')));
  act(() => void first.current.confirmPrice());

  const reopened = start();
  await act(() => reopened.current.open(recalled('a')));
  act(() => void other.current.confirmPrice());
  expect(other.current.isPaying).toBe(true);
  await act(async () => resolveRequest());
  expect(other.current.shown?.id).toBe('b');
  expect(request.mock.calls).toEqual([
    ['cid', 'a'],
    ['other cid', 'b'],
  ]);
});

const createError = (status: number, data?: object) => ({ response: { status, data } });

const refusal = createError(400, { message: 'No' });
recordShownErrorText(refusal, 'No');

test.each([
  ['a low balance', { balance: 2 }, 'Pirra余额不足'],
  [
    'no conversation on the server',
    { role: { id: 'chat', name: 'Noa' } },
    '当前会话暂不可查看，请稍后重试',
  ],
  [
    'an error that the API client does not show',
    { failure: createError(400, { message: 'BotNotFound' }) },
    '查看失败，请稍后重试',
  ],
  ['an error that the API client has shown behind the modal', { failure: refusal }, 'No'],
])('a message stays locked with %s', async (_, { balance = 3, role, failure }: Case, text) => {
  setBalance(balance);
  if (failure) request.mockRejectedValueOnce(failure);
  const peek = start(role);
  await act(() => peek.current.open(recalled('a')));
  await act(() => peek.current.confirmPrice());
  expect(peek.current).toMatchObject({ isAsking: true, isPaying: false, shown: undefined });
  expect(jest.mocked(toast.error).mock.calls).toEqual([
    [i18n.t(text), expect.objectContaining({ providerKey: MODAL_TOAST_PROVIDER_KEY })],
  ]);
});

interface Case {
  balance?: number;
  role?: { id: string; name: string };
  failure?: unknown;
}

it('uploads a message before paying for it, and cannot be cancelled during the payment', async () => {
  const fresh = recalled('a', { syncStatus: 'pending' });
  const upload = jest.spyOn(SyncService, 'syncMessage').mockResolvedValueOnce(false);
  const peek = start();
  await act(() => peek.current.open(fresh));
  await act(() => peek.current.confirmPrice());
  expect(request).not.toHaveBeenCalled();
  expect(peek.current).toMatchObject({ isAsking: true, isPaying: false });

  let finishUpload = (_: boolean) => {};
  upload.mockReturnValueOnce(new Promise((resolve) => (finishUpload = resolve)));
  act(() => void peek.current.confirmPrice());
  act(() => peek.current.declinePrice());
  expect(peek.current).toMatchObject({ isAsking: true, isPaying: true });
  expect(request).not.toHaveBeenCalled();
  await act(async () => finishUpload(true));
  expect(request).toHaveBeenCalledTimes(1);
  expect(peek.current).toMatchObject({ isAsking: false, shown: { id: 'a' } });
});

it('shows a message that the server says is already paid for', async () => {
  request.mockRejectedValueOnce(createError(400, { message: 'Message Already peeked' }));
  const peek = start();
  await act(() => peek.current.open(recalled('a')));
  await act(() => peek.current.confirmPrice());
  expect(peek.current.shown?.id).toBe('a');
});

it('opens a message that was paid for on another device only with a sufficient balance', async () => {
  const message = recalled('a', { isPeeked: true });
  setBalance(2);
  const peek = start();
  await act(() => peek.current.open(message));
  expect(peek.current.isAsking).toBe(true);
  await act(() => peek.current.confirmPrice());
  expect(peek.current).toMatchObject({ isAsking: true, shown: undefined });

  setBalance(3);
  act(() => peek.current.declinePrice());
  await act(() => peek.current.open(message));
  expect(peek.current).toMatchObject({ isAsking: false, shown: { id: 'a' } });
  expect(request).not.toHaveBeenCalled();
});
