import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { adaptPageToIosTabBar } from './adaptPageToIosTabBar';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));
jest.mock('@/platform/device/chatGlassEffect', () => ({ isChatGlassEffectAvailable: () => true }));

const Tab = adaptPageToIosTabBar(() => <Text>{`header at ${useSafeAreaInsets().top}`}</Text>);
const renderWithTopInset = (top: number) => (
  <SafeAreaInsetsContext.Provider value={{ top, right: 0, bottom: 0, left: 0 }}>
    <Tab />
  </SafeAreaInsetsContext.Provider>
);

test('the header of a tab does not move while another screen covers the tab', () => {
  const { rerender } = render(renderWithTopInset(59));
  rerender(renderWithTopInset(0));
  expect(screen.getByText('header at 59')).toBeTruthy();
  rerender(renderWithTopInset(62));
  expect(screen.getByText('header at 62')).toBeTruthy();
});
