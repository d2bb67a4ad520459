/*
 * Checks that the refresh button in the header drops the second press of a double press, using a
 * mocked clock instead of real waiting.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { ThemeProvider } from '@/ui/theme';
import { CommunityHeader } from './CommunityHeader';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useFocusEffect: jest.fn(),
}));

test('a double press on the refresh button requests new posts only once', () => {
  const refresh = jest.fn();
  render(<CommunityHeader title="" onRefresh={refresh} />, { wrapper: ThemeProvider });
  const now = jest.spyOn(performance, 'now').mockReturnValue(1000);
  const press = () => fireEvent.press(screen.getByLabelText('Refresh posts'));
  press();
  press();
  expect(refresh).toHaveBeenCalledTimes(1);
  // Exactly 500 ms after the accepted press, the next one counts again, because only shorter
  // intervals are ignored.
  now.mockReturnValue(1500);
  press();
  expect(refresh).toHaveBeenCalledTimes(2);
});
