import { act, cleanup, fireEvent, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { ThemeProvider } from '@/ui/theme';
import { RedPacketModal } from './RedPacketModal';
import { redeemRedPacket } from './redeemRedPacket';

jest.mock('./redeemRedPacket', () => ({ redeemRedPacket: jest.fn() }));
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/chat',
  useNavigation: () => ({ isFocused: () => true }),
}));

const noa = { id: 'noa', name: 'Noa Lindberg' };
const onClose = jest.fn();

const createMessage = (id: string, changes: object = {}): LocalMessage => {
  const packet = { type: 'red_packet', id, redPacketName: '', amount: 66, status: 'issued' };
  return {
    id,
    role: 'assistant',
    createdAt: 1,
    content: JSON.stringify({ ...packet, ...changes }),
  };
};

const createModal = (message?: LocalMessage) => (
  <ThemeProvider>
    <RedPacketModal
      visible={message !== undefined}
      message={message}
      contact={noa}
      onClose={onClose}
    />
  </ThemeProvider>
);

const findButton = (name: string) => screen.queryByRole('button', { name: i18n.t(name) });

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => {
  cleanup();
  // Wait until the modal has closed, because the modal of the next test cannot open earlier.
  act(() => jest.advanceTimersByTime(2000));
  jest.useRealTimers();
});

it('the modal closes only after a claim of the red packet that it shows', async () => {
  const resolveClaims: ((isSettled: boolean) => void)[] = [];
  jest
    .mocked(redeemRedPacket)
    .mockImplementation(() => new Promise((resolve) => void resolveClaims.push(resolve)));
  render(createModal());

  for (const id of ['a', 'b']) {
    screen.rerender(createModal(createMessage(id)));
    // Before the red packet is open, screen readers must not reveal its content.
    expect(findButton('领取')).toBeNull();
    fireEvent.press(findButton('拆开红包')!);
    // Simulate a quick second press, which lands on the claim button. That button is not visible
    // yet, so the press must not claim the red packet.
    fireEvent.press(screen.getByText(i18n.t('领取'), { includeHiddenElements: true }));
    expect(findButton('领取中...')).toBeNull();
    act(() => jest.advanceTimersByTime(600));
    fireEvent.press(findButton('领取')!);
    expect(findButton('领取中...')).toBeDisabled();
  }
  await act(async () => resolveClaims[0]!(true));
  expect(onClose).not.toHaveBeenCalled();
  await act(async () => resolveClaims[1]!(true));
  expect(onClose).toHaveBeenCalledTimes(1);
});

it('a claimed red packet is open immediately, and other messages open no modal', () => {
  render(createModal(createMessage('a', { status: 'claimed' })));
  expect(findButton('已领取')).toBeDisabled();
  expect(findButton('拆开红包')).toBeNull();
  expect(screen.getByText(i18n.t('恭喜发财'))).toBeTruthy();
  expect(screen.getByText(i18n.t('{{name}}发来的红包', { name: 'Noa Lind...' }))).toBeTruthy();

  screen.unmount();
  render(createModal({ ...createMessage('b'), content: 'Hi' }));
  expect(findButton('关闭')).toBeNull();
});
