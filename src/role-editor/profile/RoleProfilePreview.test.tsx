import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import '@/core/i18n';
import { RoleProfilePreview } from './RoleProfilePreview';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));
// Mock the provider, because the real one needs a navigator, which is missing in this test.
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));

test.each([
  ['has no texts', { name: 'Noa' }],
  ['has an introduction', { name: 'Noa', intro: 'A long story' }],
])('the footer of a role that %s appears once', (_, profile) => {
  render(<RoleProfilePreview profile={profile} onClose={jest.fn()} footer={<Text>Chat</Text>} />);
  const hidden = { includeHiddenElements: true };
  expect(screen.getAllByText('Chat', hidden)).toHaveLength(1);
});
