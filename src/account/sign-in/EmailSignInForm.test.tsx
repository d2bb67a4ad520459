import { fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { atomStore, smsSentTimestampAtom } from '@/core/state';
import { codeRecipientEmailAtom } from '../auth/codeEmail';
import { EmailSignInForm } from './EmailSignInForm';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  useFocusEffect: jest.requireActual('react').useEffect,
  useNavigation: () => ({ isFocused: () => true }),
}));

const button = (name: RegExp) => screen.queryByRole('button', { name });

function open(codeAge: number) {
  atomStore.set(codeRecipientEmailAtom, 'anna@example.com');
  atomStore.set(smsSentTimestampAtom, Date.now() - codeAge);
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

test('an expired code is not offered', () => {
  open(6 * 60_000);
  expect(screen.getByLabelText('E-mail')).toHaveProp('value', '');
  expect(button(/Enter the code/)).toBeNull();
});
