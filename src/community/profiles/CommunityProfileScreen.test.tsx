import { act, fireEvent, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { sensorTrack } from '@/core/analytics';
import { queryClient } from '@/core/query';
import { setActiveCommunityRoleId } from '@/core/state';
import { ThemeProvider } from '@/ui/theme';
import {
  CommunityTestWrapper,
  createMockServerPost,
  mockCommunityServer,
  resetTestApp,
} from '../data/testing';
import { CommunityProfileScreen } from './CommunityProfileScreen';

jest.mock('@/core/profile', () => ({
  useProfile: () => ({ profile: { id: 'u1', name: 'Robin' } }),
}));
// Mock `LikeButton`, because the router's test library mocks Reanimated without the functions that
// this button needs.
jest.mock('../post/LikeButton', () => ({ LikeButton: () => null }));

const EmptyScreen = () => null;
const ProfileScreen = () => (
  <ThemeProvider>
    <CommunityProfileScreen />
  </ThemeProvider>
);

/**
 * Opens the profile as if the user had gone from a chat to the feed, and from there to the profile.
 */
function open() {
  const app = renderRouter(
    {
      index: EmptyScreen,
      'chat/index': EmptyScreen,
      'community/index': EmptyScreen,
      'community/profile': ProfileScreen,
    },
    { wrapper: CommunityTestWrapper },
  );
  act(() => router.push({ pathname: '/chat', params: { id: 'r1' } }));
  act(() => router.push('/community'));
  act(() => router.push('/community/profile'));
  return app;
}

const press = (name: string) => fireEvent.press(screen.getByText(name));

beforeEach(resetTestApp);
afterEach(() => queryClient.clear());

test('shows the favorites on a separate tab', async () => {
  const server = mockCommunityServer();
  server.state.posts = [
    createMockServerPost('1'),
    createMockServerPost('2', { favoritedByMe: true }),
  ];
  const click = jest.spyOn(sensorTrack, 'click');
  open();
  await waitFor(() => screen.getByText('No posts here yet'));
  press('Favorites');
  press('Favorites');
  expect(screen.getByText('Post 2')).toBeTruthy();
  expect(screen.queryByText('Post 1')).toBeNull();
  expect(click).toHaveBeenCalledTimes(1);
});

test.each([
  ['to the chat with the role', 'r1', '/chat'],
  ['one screen without a role', null, '/community'],
])('the back button leads %s', async (_, roleId, path) => {
  mockCommunityServer();
  const app = open();
  act(() => setActiveCommunityRoleId(roleId));
  await act(async () => fireEvent.press(screen.getByLabelText('Back')));
  expect(app.getPathname()).toBe(path);
  act(() => router.back());
  expect(app.getPathname()).toBe(roleId ? '/' : '/chat');
});
