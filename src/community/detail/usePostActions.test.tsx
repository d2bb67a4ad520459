/*
 * Checks how a failed generation of comments reaches the user and analytics. The real data and
 * action hooks run against a mock server that returns a post but rejects the generate request. The
 * test then reads the charge popup's state and the names of the tracked events.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import { queryClient } from '@/core/query';
import { atomStore, chargePopupAtom } from '@/core/state';
import { useCommunityPost } from '../data';
import {
  CommunityTestWrapper,
  createMockServerPost,
  createServerError,
  mockCommunityServer,
  resetTestApp,
} from '../data/testing';
import type { CommunityTracking } from '../home';
import { usePostActions } from './usePostActions';

// Reports the screen as focused throughout the test.
jest.mock('expo-router', () => ({ useNavigation: () => ({ isFocused: () => true }) }));
jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: { id: 'u1' } }) }));

beforeEach(resetTestApp);
// Empties the shared query cache, so that the next case loads the post from its own mock server.
afterEach(() => queryClient.clear());

// With 402, `tryOrShowError` opens the popup and returns before it calls `trackFailure`. With 403,
// it tracks the failure and leaves the popup closed.
test.each([
  { status: 402, isChargePopupOpen: true, isReported: false },
  { status: 403, isChargePopupOpen: false, isReported: true },
])('comments that fail with HTTP $status', async ({ status, isChargePopupOpen, isReported }) => {
  // `mockClear` drops calls recorded in an earlier case, which could otherwise count as a report
  // in this one.
  const track = jest.spyOn(sensorTrack, 'track').mockImplementation().mockClear();
  const server = mockCommunityServer();
  server.responses['GET /posts/1'] = () => createMockServerPost('1');
  server.responses['POST /posts/1/comments/generate'] = () =>
    Promise.reject(createServerError(status));
  const { result } = renderHook(
    () => {
      const data = useCommunityPost('1');
      return { post: data.post, ...usePostActions(data, {} as CommunityTracking) };
    },
    { wrapper: CommunityTestWrapper },
  );
  // Wait for the post first, so that the action runs with loaded data.
  await waitFor(() => expect(result.current.post).toBeDefined());
  // Resolves despite the server error, because `generateComments` handles the failure itself.
  await act(() => result.current.generateComments());
  expect(atomStore.get(chargePopupAtom)).toBe(isChargePopupOpen);
  const reportedEvents = track.mock.calls.map(([name]) => name);
  expect(reportedEvents.includes('comment_generate_failed')).toBe(isReported);
});
