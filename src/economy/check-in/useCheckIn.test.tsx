import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { queryClient } from '@/core/query';
import { serveApi } from '@/session/testing';
import { useCheckIn } from './useCheckIn';

jest.mock('expo-router', () => ({ router: {} }));

test('whoever left the page open can check in again on the next day', async () => {
  serveApi({
    'GET /v1/campaign/checkin/today': { body: { checkin: null, estimate: {} } },
    'POST /v1/campaign/checkin/': { body: { checkin: { rewardPoints: 80 } } },
  });
  const { result } = renderHook(useCheckIn, {
    wrapper: ({ children }: PropsWithChildren) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
  await waitFor(() => expect(result.current.isKnown).toBe(true));
  await act(() => result.current.checkIn());
  expect(result.current.isCheckedIn).toBe(true);
  // As on the return to the app.
  await act(() => queryClient.refetchQueries({ queryKey: ['getTodayCheckin'] }));
  await waitFor(() => expect(result.current.isCheckedIn).toBe(false));
  queryClient.clear();
});
