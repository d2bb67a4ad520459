import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { apiClient, checkIsLoggedIn } from '@/core/api';
import { queryClient, queryKeys } from '@/core/query';
import { getMyCreatorBots } from './creatorApi';
import { useCreatorBots } from './useCreatorBots';
import { useCreatorProfile } from './useCreatorProfile';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn() },
  checkIsLoggedIn: jest.fn(),
}));
const { get, post } = jest.mocked(apiClient);
const isSignedIn = jest.mocked(checkIsLoggedIn);

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

beforeEach(() => {
  queryClient.clear();
  jest.resetAllMocks();
  isSignedIn.mockReturnValue(true);
});
afterAll(() => queryClient.clear());

it('normalizes the category codes and loads all pages', async () => {
  post.mockResolvedValueOnce({ bots: [{ id: 'a' }], hasMore: true, loadMoreKey: 'next' });
  post.mockResolvedValueOnce({ hasMore: true, loadMoreKey: '' });
  const categoryCodes = ['POPULAR', ' POPULAR', ' '];
  const { result } = renderHook(() => useCreatorBots({ languageCode: 'en', categoryCodes }), {
    wrapper,
  });
  await waitFor(() => expect(result.current.hasNextPage).toBe(true));
  await act(() => result.current.fetchNextPage());
  await waitFor(() => expect(result.current.hasNextPage).toBe(false));
  expect(result.current.list).toEqual([{ id: 'a' }]);
  const body = { limit: 20, languageCode: 'en', categoryCodes: ['POPULAR'] };
  expect(post.mock.calls.map(([, sentBody]) => sentBody)).toEqual([
    { ...body, loadMoreKey: '' },
    { ...body, loadMoreKey: 'next' },
  ]);
});

it('leaves an empty `loadMoreKey` out of the request', async () => {
  await getMyCreatorBots({ loadMoreKey: '' });
  expect(get).toHaveBeenCalledWith('/v1/creator/me/bots', { limit: 20 });
});

it('an update resolves when the new profile is loaded', async () => {
  const createResponse = (name: string) => ({ status: 'ACTIVE', creatorInfo: { name } });
  get.mockResolvedValueOnce(createResponse('Old')).mockResolvedValueOnce(createResponse('New'));
  const { result } = renderHook(useCreatorProfile, { wrapper });
  await waitFor(() => expect(result.current.isCreator).toBe(true));
  await act(async () => {
    await result.current.update({ name: 'New' });
    expect(queryClient.getQueryData([queryKeys.creatorMe])).toEqual(createResponse('New'));
  });
  await waitFor(() => expect(result.current.creatorProfile?.name).toBe('New'));

  post.mockRejectedValueOnce(new Error('refused'));
  await expect(result.current.update({ name: 'Bad' })).rejects.toThrow('refused');
  expect(get).toHaveBeenCalledTimes(2);
});

it('shows an update even if the profile cannot be fetched afterwards', async () => {
  get.mockResolvedValueOnce({ status: 'ACTIVE', creatorInfo: { name: 'Old', bio: 'Hi' } });
  // The app does not repeat requests that fail with this status.
  get.mockRejectedValueOnce({ response: { status: 403 } });
  const { result } = renderHook(useCreatorProfile, { wrapper });
  await waitFor(() => expect(result.current.isCreator).toBe(true));
  await act(() => result.current.update({ name: 'New' }));
  await waitFor(() => expect(result.current.creatorProfile).toEqual({ name: 'New', bio: 'Hi' }));
});

it('the user is no creator when signed out or without an active creator account', async () => {
  isSignedIn.mockReturnValue(false);
  const { result, rerender } = renderHook(useCreatorProfile, { wrapper });
  expect(get).not.toHaveBeenCalled();
  get.mockResolvedValueOnce({ status: 'NONE', creatorInfo: { name: 'Robin' } });
  isSignedIn.mockReturnValue(true);
  rerender({});
  await waitFor(() => expect(result.current.creatorProfile).toEqual({ name: 'Robin' }));
  expect(result.current.isCreator).toBe(false);
});
