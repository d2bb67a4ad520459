import { QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { AppState, type AppStateStatus } from 'react-native';
import { enableRefetchOnReconnectAndFocus, queryClient } from '.';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('queries of the visible screen are fetched again when the user returns to the app', async () => {
  const addEventListener = jest.spyOn(AppState, 'addEventListener');
  enableRefetchOnReconnectAndFocus();
  const queryFn = jest.fn(async () => 'words');
  const { unmount } = renderHook(() => useQuery({ queryKey: ['test'], queryFn }), { wrapper });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  const changeAppState = async (...states: AppStateStatus[]) => {
    for (const state of states) await act(async () => addEventListener.mock.lastCall![1](state));
  };
  await changeAppState('background');
  queryFn.mockClear();
  await changeAppState('active');
  expect(queryFn).toHaveBeenCalledTimes(1);
  await changeAppState('inactive', 'active');
  expect(queryFn).toHaveBeenCalledTimes(1);
  unmount();
  queryClient.clear();
});
