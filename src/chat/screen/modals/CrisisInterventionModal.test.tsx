import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { i18n } from '@/core/i18n';
import { CrisisInterventionModal } from './CrisisInterventionModal';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => true }),
}));

test.each([
  ['en', '12356'],
  ['ind', '12356'],
  ['ja', '12356'],
  ['ko', '12356'],
  ['zh-TW', '1925'],
])('in %s, the button dials the hotline from the text', async (language, hotline) => {
  await act(() => i18n.changeLanguage(language));
  const dial = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  const onClose = jest.fn();
  render(<CrisisInterventionModal visible onClose={onClose} />);
  // Wait for the text, because a modal opens only after the previous modal has closed.
  expect(await screen.findByText(new RegExp(hotline))).toBeTruthy();
  fireEvent.press(screen.getByRole('button', { name: i18n.t('拨打热线') }));
  await act(async () => undefined);
  expect(dial).toHaveBeenLastCalledWith(`tel:${hotline}`);
  expect(onClose).toHaveBeenCalledTimes(1);
});
