import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { router, useLocalSearchParams } from 'expo-router';
import { FlatList } from 'react-native';
import { queryClient, queryKeys } from '@/core/query';
import { mockApi, storeSession } from '@/session/testing';
import { CreatorHomeScreen } from './CreatorHomeScreen';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  useFocusEffect: jest.requireActual('react').useEffect,
  useIsFocused: () => true,
  useLocalSearchParams: jest.fn(),
  usePathname: () => '/more/creator-home',
}));
// Mock the provider, because the real one also sets the theme of the navigators, which are missing
// in this test.
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));

const OWN_ROLES_REQUEST = 'GET /v1/creator/me/bots';
const PUBLIC_ROLES_REQUEST = 'GET /v1/creator/bots';
const hiddenRole = { id: 'h', nickname: 'Hidden', isPublic: false, chatRoundCount: 7 };
const server = {
  'GET /v1/user/profile': { body: { uid: 'anna', uid2: 'old-anna', nickname: 'Anna' } },
  'GET /v1/creator/me': { body: { status: 'ACTIVE', creatorInfo: { bio: '' } } },
  'GET /v1/creator/profile': { body: { uid: 'moon', name: 'Paper Moon' } },
  [OWN_ROLES_REQUEST]: { body: { bots: [hiddenRole] } },
  [PUBLIC_ROLES_REQUEST]: { body: { bots: [hiddenRole] } },
};

async function open(params: Record<string, string | string[]>, responses: object = {}) {
  jest.mocked(useLocalSearchParams).mockReturnValue(params);
  const calls = mockApi({ ...server, ...responses });
  render(
    <QueryClientProvider client={queryClient}>
      <CreatorHomeScreen />
    </QueryClientProvider>,
  );
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  return calls;
}

beforeEach(() => {
  queryClient.clear();
  queryClient.setDefaultOptions({ queries: { retry: false } });
  jest.clearAllMocks();
  storeSession('anna');
});
afterAll(() => queryClient.clear());

it.each([undefined, '  ', 'anna', 'old-anna'])(
  'creators with the id %j see their hidden roles and can edit',
  async (creatorId) => {
    const calls = await open(creatorId === undefined ? {} : { creatorId });
    expect(calls).toContain(OWN_ROLES_REQUEST);
    expect(calls).not.toContain(PUBLIC_ROLES_REQUEST);
    screen.getByText('Anna');
    expect(screen.queryByText('7')).toBeNull();
    fireEvent.press(screen.getByText('Tap here to introduce yourself~'));
    expect(router.push).toHaveBeenCalledWith('/more/creator-home-edit');
  },
);

it('loads changes of the profile that were made on another device', async () => {
  const old = { status: 'ACTIVE', creatorInfo: { bio: 'Old' } };
  queryClient.setQueryData([queryKeys.creatorMe], old);
  await open({}, { 'GET /v1/creator/me': { body: { ...old, creatorInfo: { bio: 'New' } } } });
  expect(screen.queryByText('Old')).toBeNull();
  expect(screen.getAllByText('New')).not.toHaveLength(0);
});

it('shows the home of another creator without an edit button, and opens its roles', async () => {
  await open({ creatorId: 'moon', creatorName: ['Moon', 'Sun'] });
  screen.getByText('Paper Moon');
  screen.getByText('7');
  expect(screen.queryByRole('button', { name: 'Edit' })).toBeNull();
  fireEvent.press(screen.getByRole('button', { name: 'Hidden' }));
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/discover-role/creator-detail',
    params: { botId: 'h', from: 'creator-home', creatorId: 'moon' },
  });
});

it('shows an error if the roles cannot be loaded, and tries again', async () => {
  await open(
    { creatorId: 'moon', creatorName: 'Moon' },
    { [PUBLIC_ROLES_REQUEST]: { status: 500 } },
  );
  screen.getByText('Paper Moon');
  mockApi(server);
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  await screen.findByRole('button', { name: 'Hidden' });
});

it('loads more roles at the end of the list, but not before the user has scrolled', async () => {
  const calls = await open(
    { creatorId: 'moon' },
    {
      [PUBLIC_ROLES_REQUEST]: (_: unknown, { params }: { params: { loadMoreKey?: string } }) =>
        params.loadMoreKey
          ? {}
          : { body: { bots: [hiddenRole], hasMore: true, loadMoreKey: 'next' } },
    },
  );
  const countLoadedPages = () => calls.filter((call) => call === PUBLIC_ROLES_REQUEST).length;
  const list = screen.UNSAFE_getByType(FlatList);
  act(() => {
    list.props.onLayout({ nativeEvent: { layout: { height: 500 } } });
    list.props.onContentSizeChange(300, 400);
  });
  expect(countLoadedPages()).toBe(1);
  act(() => list.props.onScrollBeginDrag());
  await waitFor(() => expect(countLoadedPages()).toBe(2));
});
