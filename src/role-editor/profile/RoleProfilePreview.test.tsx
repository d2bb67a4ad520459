import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import '@/core/i18n';
import { RoleProfilePreview } from './RoleProfilePreview';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));
// Its provider also dresses the navigators, which are not here.
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));

test.each([
  ['tells nothing of itself', { name: 'Noa' }],
  ['has a story', { name: 'Noa', intro: 'A long story' }],
])('a role that %s can be talked to, once', (_, profile) => {
  render(<RoleProfilePreview profile={profile} onClose={jest.fn()} footer={<Text>Chat</Text>} />);
  const hidden = { includeHiddenElements: true };
  expect(screen.getAllByText('Chat', hidden)).toHaveLength(1);
});
