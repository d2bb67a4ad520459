import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { getAppLanguage, i18n } from '@/core/i18n';
import { mockApi } from '@/session/testing';
import { Language } from './Language';

jest.mock('expo-router', () => ({
  router: {},
  // Another screen is in front, so the page stays open after a change.
  useNavigation: () => ({ isFocused: () => false }),
}));

test('users can choose the previous language again if the page stays open', async () => {
  mockApi();
  render(<Language />);
  for (const [name, code, timestamp] of [
    ['日本語', 'ja', 0],
    ['English', 'en', 1000],
  ] as const) {
    fireEvent.press(screen.getByText(name));
    fireEvent.press(screen.getByText(i18n.t('确定')), { nativeEvent: { timestamp } });
    await waitFor(() => expect(getAppLanguage()).toBe(code));
  }
});
