import { fireEvent, render, screen } from '@testing-library/react-native';
import { PhoneNumberForm } from './PhoneNumberForm';

jest.mock('expo-router', () => ({
  router: {},
  useFocusEffect: jest.requireActual('react').useEffect,
}));
jest.mock('../captcha/useSmsCodeRequest', () => ({ useSmsCodeRequest: () => ({}) }));

test.each([
  ['138 0013 8000', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['0086 13800138000', '13800138000'],
  ['138001380009', '13800138000'],
])('the pasted number "%s" becomes %s', (pasted, expected) => {
  render(<PhoneNumberForm heading="" type="login" />);
  fireEvent.changeText(screen.getByLabelText('手機號'), pasted);
  expect(screen.getByDisplayValue(expected)).toBeOnTheScreen();
});
