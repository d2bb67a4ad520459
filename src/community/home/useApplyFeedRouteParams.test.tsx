import { act, renderHook } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import type { CommunityPost } from '../api';
import type { useCommunity } from '../data';
import type { CommunityTracking } from './useCommunityTracking';
import { useApplyFeedRouteParams } from './useApplyFeedRouteParams';
import { useFeedRefresh } from './useFeedRefresh';

type Community = ReturnType<typeof useCommunity>;

jest.mock('expo-router', () => ({
  useFocusEffect: jest.fn(),
  useNavigation: () => ({ setParams: jest.fn() }),
}));
jest.mock('@/core/routes', () => ({ useRouteParams: () => ({ contactId: 'mia', entry: 'chat' }) }));

const post = (id: string) => ({ id, author: { kind: 'role' } }) as CommunityPost;
const loadedCommunity = {
  activeRoleId: 'mia',
  isCommunityInfoReady: true,
  communityInfo: { status: 'IDLE', settings: { autoRefreshBotPosts: true } },
  allPosts: [] as CommunityPost[],
  refreshCommunity: async () => undefined,
} as unknown as Community;

test('opening the feed from a chat requests new posts, and reports only the new ones', async () => {
  const track = jest.spyOn(sensorTrack, 'track').mockImplementation();
  const { rerender } = renderHook(
    (community: Community) => {
      const { refreshAfterChat } = useFeedRefresh(community, {} as CommunityTracking);
      return useApplyFeedRouteParams(community, refreshAfterChat);
    },
    { initialProps: { ...loadedCommunity, isLoading: true } },
  );
  // When the feed is loaded, the hook requests new posts. The async `act` waits for this request.
  await act(async () =>
    rerender({ ...loadedCommunity, isLoading: false, allPosts: [post('old')] }),
  );
  // The user scrolls down, which loads an older page.
  rerender({ ...loadedCommunity, isLoading: false, allPosts: [post('old'), post('older')] });
  expect(track).not.toHaveBeenCalled();
  const allPosts = [post('new'), post('old'), post('older')];
  rerender({ ...loadedCommunity, isLoading: false, allPosts });
  expect(track.mock.calls).toEqual([
    [
      'post_refresh_success',
      { content_info: expect.objectContaining({ id: 'new', source: 'auto' }) },
    ],
  ]);
});
