import { act, render, screen } from '@testing-library/react-native';
import { onlineManager, QueryClientProvider } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { mockApi, storeSession } from '@/session/testing';
import { Invite } from './Invite';

jest.mock('expo-router', () => ({ router: {} }));

test('if all requests fail, the screen stays visible and does not repeat them endlessly', async () => {
  expectLogs('检查签到状态失败');
  storeSession('user');
  onlineManager.setOnline(false);
  const campaignRequest = 'GET /v1/campaign/limitedCheckinCampaigns/current';
  const calls = mockApi({
    [campaignRequest]: { status: 0 },
    'GET /v1/campaign/checkin/today': { status: 0 },
    'GET /v1/campaign/invitation/code': { status: 0 },
  });
  render(
    <QueryClientProvider client={queryClient}>
      <Invite />
    </QueryClientProvider>,
  );
  await screen.findByText('Enter code');
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  expect(screen.getByText('Enter code')).toBeTruthy();
  // Endless retries would exceed this number: two components send the request, at most four times
  // each.
  expect(calls.filter((call) => call === campaignRequest).length).toBeLessThanOrEqual(8);
  onlineManager.setOnline(true);
  queryClient.clear();
});
