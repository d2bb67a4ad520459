import { act, fireEvent, render, renderHook, screen, within } from '@testing-library/react-native';
import { router } from 'expo-router';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { atomStore, setContacts, transferParamsAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { ThemeProvider } from '@/ui/theme';
import { Transfer } from './create/Transfer';
import { useSendTransfer } from './create/useSendTransfer';
import { TransferDetail } from './detail/TransferDetail';
import { openMoneyTransferDetails } from './openMoneyTransferDetails';

const mockScreen = { isFocused: true };
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  router: { push: jest.fn(), back: jest.fn(), canGoBack: () => true },
  useFocusEffect: (effect: () => void) =>
    jest
      .requireActual('react')
      .useEffect(
        () => (mockScreen.isFocused ? effect() : undefined),
        [effect, mockScreen.isFocused],
      ),
  useIsFocused: () => mockScreen.isFocused,
  useLocalSearchParams: () => ({ contactId: 'noa', messageId: 'm' }),
  useNavigation: () => ({ isFocused: () => mockScreen.isFocused }),
  usePathname: () => '/transfer',
}));
jest.mock('@/core/profile', () => ({
  getUserId: () => 'user',
  useProfile: () => ({ profile: { id: 'user', uid2: 'old' } }),
}));
jest.mock('@/core/balance', () => ({ hasBalanceOrShowToast: async () => true }));
jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));

const t = (key: string, values?: object): string => i18n.t(key, { ...values });
const renderScreen = (element: React.ReactElement) =>
  render(<ThemeProvider>{element}</ThemeProvider>);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name: t(name) }));
const waitForUpdates = () =>
  act(async () => void (await new Promise((resolve) => setTimeout(resolve, 20))));

beforeEach(() => {
  jest.clearAllMocks();
  mockScreen.isFocused = true;
  atomStore.set(transferParamsAtom, null);
  setContacts(() => [{ id: 'noa', name: 'Noa' }]);
  jest.mocked(checkText).mockResolvedValue({ isApproved: true, hint: [] });
});

describe('a transfer of the user', () => {
  const amountField = () => screen.getByLabelText(t('转账金额'));
  const noteField = () => screen.getByLabelText(t('转账说明'));

  function fill(amount: string, note: string) {
    renderScreen(<Transfer />);
    fireEvent(amountField(), 'focus');
    fireEvent.changeText(noteField(), note);
    for (const key of amount) press(key);
  }

  it('is passed to the chat once, with the checked note', async () => {
    fill('0.295', ' For you ');
    expect(amountField().props.value).toBe('0.29');
    fireEvent.changeText(noteField(), 'x'.repeat(61));
    press('转账');
    press('转账');
    await waitForUpdates();
    expect(checkText).toHaveBeenCalledTimes(1);
    expect(checkText).toHaveBeenCalledWith(' For you ', 'CHAT_INPUT');
    expect(atomStore.get(transferParamsAtom)).toEqual({
      transferAction: expect.objectContaining({
        ...{ type: 'transfer', amount: 29, note: 'For you', status: 'pending' },
        ...{ transferRoleId: 'user', receiverRoleId: 'noa' },
      }),
    });
    expect(router.back).toHaveBeenCalledTimes(1);
  });

  it('is still sent if the user opens another screen during the check, and then closes its own screen', async () => {
    fill('5', '');
    press('转账');
    mockScreen.isFocused = false;
    await waitForUpdates();
    expect(atomStore.get(transferParamsAtom)?.transferAction.amount).toBe(500);
    expect(router.back).not.toHaveBeenCalled();

    mockScreen.isFocused = true;
    screen.rerender(<ThemeProvider>{<Transfer />}</ThemeProvider>);
    expect(router.back).toHaveBeenCalledTimes(1);
  });

  it('is not sent twice if the user presses again before the screen shows that it was sent', async () => {
    const { result } = renderHook(() =>
      useSendTransfer({ contactId: 'noa', amount: '5', note: '' }),
    );
    const { handleSend } = result.current;
    await act(async () => {
      handleSend();
      await new Promise((resolve) => setTimeout(resolve, 20));
      expect(atomStore.get(transferParamsAtom)).not.toBeNull();
      handleSend();
    });
    expect(checkText).toHaveBeenCalledTimes(1);
  });

  it('is not sent twice if the user reopens the screen during the check', async () => {
    let approve = (_: { isApproved: boolean; hint: [] }) => {};
    jest.mocked(checkText).mockReturnValue(new Promise((resolve) => void (approve = resolve)));
    fill('5', '');
    press('转账');
    await waitForUpdates();
    screen.unmount();

    fill('5', '');
    press('转账');
    approve({ isApproved: true, hint: [] });
    await waitForUpdates();
    expect(checkText).toHaveBeenCalledTimes(1);
    expect(router.back).toHaveBeenCalledTimes(1);
  });

  it.each([
    ['5', false, '转账说明包含敏感词，请修改后重试'],
    ['0.', true, '需先填写金额'],
  ])(
    'of %s is not sent (note approved: %s), and can be corrected',
    async (amount, isApproved, words) => {
      jest.mocked(checkText).mockResolvedValueOnce({ isApproved, hint: [] });
      fill(amount, 'Hm');
      press('转账');
      await waitForUpdates();
      expect(toast.error).toHaveBeenCalledWith(t(words));
      expect(atomStore.get(transferParamsAtom)).toBeNull();

      if (isApproved) press('5');
      press('转账');
      await waitForUpdates();
      expect(atomStore.get(transferParamsAtom)).not.toBeNull();
    },
  );
});

test('the note keeps the focus while the user is in another browser tab', () => {
  renderScreen(<Transfer />);
  const note = screen.getByLabelText(t('转账说明'));
  const hasKeypad = () => screen.queryByRole('button', { name: t('转账') }) !== null;
  fireEvent(note, 'focus');
  const blur = (isPageFocused: boolean) => {
    Object.assign(globalThis, { document: { hasFocus: () => isPageFocused } });
    fireEvent(note, 'blur', { nativeEvent: {} });
    Reflect.deleteProperty(globalThis, 'document');
  };
  blur(false);
  expect(hasKeypad()).toBe(false);
  blur(true);
  expect(hasKeypad()).toBe(true);
});

test('no money can be sent to a deleted role, whose chat could not show the transfer', () => {
  setContacts(() => []);
  renderScreen(<Transfer />);
  expect(screen.queryByLabelText(t('转账金额'))).toBeNull();
});

test('screen readers can read the help text, and not only the button that closes the text', () => {
  renderScreen(<Transfer />);
  press('转账帮助');
  const text = t('转账数字大小与pirra无关，仅扣除发送消息的pirra金额');
  expect(screen.getByText(text)).toBeTruthy();
  expect(within(screen.getByRole('button', { name: t('关闭') })).queryByText(text)).toBeNull();
});

describe('a transfer of a role', () => {
  const transfer: TransferMessageContent = {
    ...{ type: 'transfer', id: 'money', amount: 888, note: '' },
    ...{ transferRoleId: 'noa', receiverRoleId: 'old', status: 'pending' },
  };

  async function open(changes: Partial<TransferMessageContent> = {}) {
    const content = JSON.stringify({ ...transfer, ...changes });
    const message: LocalMessage = { id: 'm', role: 'assistant', content, createdAt: 1 };
    setContacts(() => [{ id: 'noa', name: 'Noa', pendingTransferMessages: [message] }]);
    openMoneyTransferDetails(message, 'noa');
    renderScreen(<TransferDetail />);
    await waitForUpdates();
  }

  it('can be answered only once', async () => {
    await open();
    expect(screen.getByText('8.88')).toBeTruthy();
    press('收款');
    fireEvent.press(screen.getByText(t('退还')));
    await waitForUpdates();
    const params = atomStore.get(transferParamsAtom);
    expect(params?.transferAction).toMatchObject({ ...transfer, status: 'received' });
    expect(params?.updatedOriginalMessage).toMatchObject({
      id: 'm',
      content: JSON.stringify(params?.transferAction),
    });
    expect(router.back).toHaveBeenCalledTimes(1);
  });

  it('shows the decision that arrives while the screen is open', async () => {
    const fromUser = { transferRoleId: 'user', receiverRoleId: 'noa' };
    await open(fromUser);
    const content = JSON.stringify({ ...transfer, ...fromUser, status: 'received' });
    const stored: LocalMessage = { id: 'm', role: 'user', content, createdAt: 1 };
    jest.spyOn(MessageRepository, 'getById').mockResolvedValueOnce(stored);
    act(() => setContacts(([noa]) => [{ ...noa!, lastMessageTime: 2 }]));
    await waitForUpdates();
    screen.getByText(t('已被接收'));
  });

  it.each([
    ['was already answered', { status: 'received' as const }, t('已收款')],
    [
      'comes from the user',
      { transferRoleId: 'user', receiverRoleId: 'noa' },
      t('待{{name}}收款', { name: 'Noa' }),
    ],
    [
      "comes from the user's linked account",
      { transferRoleId: 'old', receiverRoleId: 'noa' },
      t('待{{name}}收款', { name: 'Noa' }),
    ],
  ])('cannot be answered when it %s', async (_, changes, title) => {
    await open(changes);
    expect(screen.getByText(title)).toBeTruthy();
    expect(screen.queryByText(t('退还'))).toBeNull();
  });
});
