import { QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { AppState, type AppStateStatus } from 'react-native';
import { followNetwork, queryClient } from '.';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('what is on the screen is read again when the user comes back to the app', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  followNetwork();
  const queryFn = jest.fn(async () => 'words');
  const { unmount } = renderHook(() => useQuery({ queryKey: ['test'], queryFn }), { wrapper });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  const goThrough = async (...states: AppStateStatus[]) => {
    for (const state of states) await act(async () => listen.mock.lastCall![1](state));
  };
  await goThrough('background');
  queryFn.mockClear();
  await goThrough('active');
  expect(queryFn).toHaveBeenCalledTimes(1);
  await goThrough('inactive', 'active');
  expect(queryFn).toHaveBeenCalledTimes(1);
  unmount();
  queryClient.clear();
});
