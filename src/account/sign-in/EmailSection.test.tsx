import { fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { smsSentTimestampAtom, store } from '@/core/state';
import { codeAddressAtom } from '../auth/codeAddress';
import { EmailSection } from './EmailSection';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  useFocusEffect: jest.requireActual('react').useEffect,
  useNavigation: () => ({ isFocused: () => true }),
}));

const button = (name: RegExp) => screen.queryByRole('button', { name });

function open(codeAge: number) {
  store.set(codeAddressAtom, 'anna@example.com');
  store.set(smsSentTimestampAtom, Date.now() - codeAge);
  render(<EmailSection />);
}

test('a code that was sent can be typed after the app was closed', () => {
  open(10_000);
  expect(button(/^Resend/)).toBeDisabled();
  fireEvent.press(button(/Enter the code/)!);
  expect(router.push).toHaveBeenCalledWith(
    expect.objectContaining({ params: { email: 'anna@example.com', type: 'login' } }),
  );
});

test('a corrected address gets its code at once', () => {
  open(10_000);
  fireEvent.changeText(screen.getByLabelText('E-mail'), 'anne@example.com');
  expect(button(/^Get a/)).toBeEnabled();
  expect(button(/Enter the code/)).toBeNull();
});

test('a code that has lapsed is not offered', () => {
  open(6 * 60_000);
  expect(screen.getByLabelText('E-mail')).toHaveProp('value', '');
  expect(button(/Enter the code/)).toBeNull();
});
