import { onlineManager, QueryClientProvider, useQuery } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '.';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

afterEach(() => queryClient.clear());

test('a query fails immediately while offline, and is fetched again when online', async () => {
  onlineManager.setOnline(false);
  const queryFn = async () => {
    if (!onlineManager.isOnline()) throw new Error('No network');
    return 'words';
  };
  const { result, unmount } = renderHook(() => useQuery({ queryKey: ['test'], queryFn }), {
    wrapper,
  });
  await waitFor(() => expect(result.current.isError).toBe(true));
  act(() => onlineManager.setOnline(true));
  await waitFor(() => expect(result.current.data).toBe('words'));
  unmount();
});

test('a query that the server refuses is not repeated', async () => {
  const queryFn = jest.fn(async () => {
    throw Object.assign(new Error('Not found'), { response: { status: 404 } });
  });
  const { result } = renderHook(() => useQuery({ queryKey: ['refused'], queryFn }), { wrapper });
  await waitFor(() => expect(result.current.isError).toBe(true));
  expect(queryFn).toHaveBeenCalledTimes(1);
});
