import { renderHook } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import type { useCommunity } from '../data';
import type { CommunityTracking } from './useCommunityTracking';
import { useFeedRefresh } from './useFeedRefresh';

test.each([
  ['an error', new Error('Busy')],
  // The API client rejects with the object from the response.
  ["the server's error object", { message: 'Busy' }],
])('reports once that the first posts failed with %s', (_, firstRefreshError) => {
  const track = jest.spyOn(sensorTrack, 'track').mockImplementation().mockClear();
  const community = { allPosts: [], firstRefreshError } as unknown as ReturnType<
    typeof useCommunity
  >;
  for (let visit = 0; visit < 2; visit += 1) {
    renderHook(() => useFeedRefresh(community, {} as CommunityTracking)).unmount();
  }
  expect(track).toHaveBeenCalledTimes(1);
  expect(track.mock.lastCall![0]).toBe('post_refresh_failed');
});
