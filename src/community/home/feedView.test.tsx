import { act, renderHook, waitFor } from '@testing-library/react-native';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { useCommunity } from '../data';
import {
  CommunityTestWrapper,
  createServerError,
  mockCommunityServer,
  resetTestApp,
  waitForResponses,
} from '../data/testing';
import { getFeedView, useLoadingErrorToast } from './feedView';

jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: { id: 'u1' } }) }));

beforeEach(resetTestApp);
afterEach(() => queryClient.clear());

test('trying again after a failure shows "loading", and a toast if it fails again', async () => {
  const server = mockCommunityServer();
  const { result } = renderHook(
    () => {
      const community = useCommunity();
      const view = getFeedView(community, false);
      useLoadingErrorToast(view, community);
      return { view, retry: community.retryCommunity };
    },
    { wrapper: CommunityTestWrapper },
  );
  await waitFor(() => expect(result.current.view).toBe('posts'));

  let reject = () => {};
  server.responses['GET /posts'] = () =>
    new Promise((_, rejectRequest) => (reject = () => rejectRequest(createServerError(403))));
  for (const [viewDuringReload, toastCount] of [
    ['posts', 1],
    ['loading', 2],
  ] as const) {
    act(() => void result.current.retry());
    await waitForResponses();
    expect(result.current.view).toBe(viewDuringReload);
    await act(async () => reject());
    await waitFor(() => expect(result.current.view).toBe('error'));
    expect(toast.error).toHaveBeenCalledTimes(toastCount);
  }
});
