import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { queryClient } from '@/core/query';
import { mockApi } from '@/session/testing';
import { useCheckIn } from './useCheckIn';

jest.mock('expo-router', () => ({ router: {} }));

const renderCheckIn = () =>
  renderHook(useCheckIn, {
    wrapper: ({ children }: PropsWithChildren) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });

const waitBriefly = () => new Promise((resolve) => setTimeout(resolve, 50));
let payment: Promise<unknown> | undefined;
let estimate: object | undefined;

beforeEach(() => {
  estimate = { activityType: 'NEW_USER' };
  mockApi({
    'GET /v1/campaign/checkin/today': async () => {
      await waitBriefly();
      return { body: { checkin: null, estimate } };
    },
    'POST /v1/campaign/checkin/': async () => {
      await payment;
      return { body: { checkin: { rewardPoints: 80 } } };
    },
  });
});
afterEach(() => {
  cleanup();
  queryClient.clear();
});

test('if the screen stays open, the user can check in again on the next day', async () => {
  const { result } = renderCheckIn();
  await waitFor(() => expect(result.current.status).toBe('ready'));
  await act(() => result.current.checkIn());
  expect(result.current.isCheckedIn).toBe(true);
  // Simulate the next day: the refetched state contains no check-in for today.
  await act(() => queryClient.refetchQueries({ queryKey: ['getTodayCheckin'] }));
  await waitFor(() => expect(result.current.isCheckedIn).toBe(false));
});

test('a new user who leaves and reopens the screen during a check-in still counts as new', async () => {
  const { result, unmount } = renderCheckIn();
  await waitFor(() => expect(result.current.status).toBe('ready'));
  payment = waitBriefly();
  let end: Promise<void> | undefined;
  act(() => void (end = result.current.checkIn()));
  unmount();
  await payment;
  const { result: reopened } = renderCheckIn();
  await act(async () => end);
  await waitFor(() => expect(reopened.current.status).toBe('ready'));
  expect(reopened.current.isNewUser).toBe(true);
});

test('a response without an activity type counts as a failure, and the user can try again', async () => {
  expectLogs('检查签到状态失败');
  estimate = undefined;
  const { result } = renderCheckIn();
  await waitFor(() => expect(result.current.status).toBe('failed'));
  estimate = { activityType: 'DAILY' };
  act(() => result.current.retry());
  await waitFor(() => expect(result.current).toMatchObject({ status: 'ready', isNewUser: false }));
});
