import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { apiClient } from '@/core/api';
import { atomStore, smsSentTimestampAtom } from '@/core/state';
import { sendSmsCode } from '../auth/sendCode';
import { codeRecipientEmailAtom } from '../auth/sentCode';
import { EmailSignInForm } from './EmailSignInForm';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  useFocusEffect: jest.requireActual('react').useEffect,
  useNavigation: () => ({ isFocused: () => true }),
}));

const button = (name: RegExp) => screen.queryByRole('button', { name });

function storeSentCode(codeAge: number) {
  atomStore.set(codeRecipientEmailAtom, 'anna@example.com');
  atomStore.set(smsSentTimestampAtom, Date.now() - codeAge);
}

function open(codeAge: number) {
  storeSentCode(codeAge);
  render(<EmailSignInForm />);
}

test('a code that was sent can be entered after a restart', () => {
  open(10_000);
  expect(button(/^Resend/)).toBeDisabled();
  fireEvent.press(button(/Enter the code/)!);
  expect(router.push).toHaveBeenCalledWith(
    expect.objectContaining({ params: { email: 'anna@example.com', type: 'login' } }),
  );
});

test('after a correction of the address, a code can be sent at once', () => {
  open(10_000);
  fireEvent.changeText(screen.getByLabelText('E-mail'), 'anne@example.com');
  expect(button(/^Get a/)).toBeEnabled();
  expect(button(/Enter the code/)).toBeNull();
});

test.each([
  ['', async () => true],
  [', even after an SMS with another code', () => sendSmsCode('13800138000', 'solved')],
])('an expired code is not offered%s', async (_, sendOtherCode) => {
  jest.spyOn(apiClient, 'post').mockResolvedValue({});
  storeSentCode(6 * 60_000);
  expect(await sendOtherCode()).toBe(true);
  render(<EmailSignInForm />);
  expect(screen.getByLabelText('E-mail')).toHaveProp('value', '');
  expect(button(/Enter the code/)).toBeNull();
});

test('a code that is sent while the form is open also expires while the form is open', () => {
  jest.useFakeTimers();
  render(<EmailSignInForm />);
  fireEvent.changeText(screen.getByLabelText('E-mail'), 'anna@example.com');
  act(() => storeSentCode(0));
  act(() => jest.advanceTimersByTime(4 * 60_000));
  expect(button(/Enter the code/)).not.toBeNull();
  act(() => jest.advanceTimersByTime(60_000));
  expect(button(/Enter the code/)).toBeNull();
  jest.useRealTimers();
});
