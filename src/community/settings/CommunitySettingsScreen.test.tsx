import { fireEvent, waitFor } from '@testing-library/react-native';
import { renderRouter, screen } from 'expo-router/testing-library';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { ThemeProvider } from '@/ui/theme';
import {
  CommunityTestWrapper,
  createServerError,
  mockCommunityServer,
  resetTestApp,
} from '../data/testing';
import { CommunitySettingsScreen } from './CommunitySettingsScreen';

jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: { id: 'u1' } }) }));
// Mock `LikeButton`, because the router's test library mocks Reanimated without the functions that
// this button needs.
jest.mock('../post/LikeButton', () => ({ LikeButton: () => null }));

const SettingsScreen = () => (
  <ThemeProvider>
    <CommunitySettingsScreen />
  </ThemeProvider>
);

beforeEach(resetTestApp);
afterEach(() => queryClient.clear());

test('settings cannot be changed until they are loaded, also after a failure', async () => {
  const server = mockCommunityServer();
  const { community } = server.state;
  community.settings = { autoRefreshBotPosts: true, autoRefreshNpcPosts: false };
  server.responses['GET '] = () => Promise.reject(createServerError(404));
  renderRouter({ index: SettingsScreen }, { wrapper: CommunityTestWrapper });
  const getSwitches = () => screen.getAllByRole('switch');
  fireEvent.press(getSwitches()[0]!);
  await waitFor(() => screen.getByText(i18n.t('重试')));
  expect(screen.queryByRole('switch')).toBeNull();

  server.responses['GET '] = () => ({ ...community });
  fireEvent.press(screen.getByText(i18n.t('重试')));
  await waitFor(() => expect(getSwitches()).toHaveLength(3));
  const [, roleSwitch, npcSwitch] = getSwitches();
  expect(roleSwitch).toBeChecked();
  expect(npcSwitch).not.toBeChecked();
  expect(server.requests).toEqual(['GET ', 'GET ']);
});
