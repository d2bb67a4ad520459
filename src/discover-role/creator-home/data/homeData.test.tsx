import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '@/core/query';
import type { BotRecord } from '@/roles/contacts';
import { mockApi } from '@/session/testing';
import { keepFirstCreatorBotPage, mapCreatorBotsToHomeRoles } from './homeRoles';
import { useCreatorPublicBots, useCreatorPublicProfile } from './publicHome';
import { useMyCreatorBots } from './useMyCreatorBots';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);
beforeEach(() => queryClient.clear());
afterAll(() => queryClient.clear());

it.each([
  [3.7, false, { chatRoundCount: 3, isPublic: false }],
  [-2, true, { chatRoundCount: 0, isPublic: true }],
  ['12', 'false', {}],
  [NaN, null, {}],
])('reads a role with the round count %p and isPublic %p', (chatRoundCount, isPublic, fields) => {
  const bot = { id: 'b', nickname: 'Noa', chatRoundCount, isPublic } as BotRecord;
  expect(mapCreatorBotsToHomeRoles([bot])).toEqual([
    { id: 'b', serverId: 'b', name: 'Noa', ...fields },
  ]);
});

it('keeps only the first page of a list', () => {
  expect(keepFirstCreatorBotPage(undefined)).toBeUndefined();
  expect(keepFirstCreatorBotPage({ pages: [{ bots: [] }, {}], pageParams: [] })).toEqual({
    pages: [{ bots: [] }],
    pageParams: [''],
  });
});

it('loads only the first page again, and cancels a request for a further page', async () => {
  const FIRST_PAGE_REQUEST = 'GET /v1/creator/me/bots';
  const readFirst = jest
    .fn()
    .mockReturnValueOnce({ bots: [{ id: 'old' }], hasMore: true, loadMoreKey: 'k' })
    .mockReturnValue({ bots: [{ id: 'new' }], hasMore: true, loadMoreKey: '' });
  let sendSecond!: () => void;
  mockApi({
    [FIRST_PAGE_REQUEST]: async (_, { params }) => {
      expect(params.limit).toBe(10);
      if (!params.loadMoreKey) return { body: readFirst() };
      await new Promise<void>((resolve) => (sendSecond = resolve));
      return { body: { bots: [{ id: 'second' }] } };
    },
  });
  const { result } = renderHook(() => useMyCreatorBots(), { wrapper });
  await waitFor(() => expect(result.current.hasNextPage).toBe(true));
  act(() => void result.current.fetchNextPage());
  await waitFor(() => expect(sendSecond).toBeDefined());
  await act(async () => {
    const reading = result.current.refetchFirstPage();
    sendSecond();
    await reading;
  });
  await waitFor(() => expect(result.current.list.map(({ id }) => id)).toEqual(['new']));
  expect(result.current.hasNextPage).toBe(false);
});

const isLoaded = (query: { isLoading: boolean; isError: boolean }) =>
  !query.isLoading && !query.isError;
const visitPublicHome = (uid: string) =>
  renderHook(() => [useCreatorPublicProfile(uid), useCreatorPublicBots(uid)] as const, { wrapper });

it('loads a public home at each visit, and does not cache it', async () => {
  const calls = mockApi();
  visitPublicHome('  ').unmount();
  expect(calls).toEqual([]);

  for (const visits of [1, 2]) {
    const { result, unmount } = visitPublicHome(' moon ');
    expect(result.current.every(({ isLoading }) => isLoading)).toBe(true);
    await waitFor(() => expect(result.current.every(isLoaded)).toBe(true));
    expect(calls).toHaveLength(visits * 2);
    unmount();
    await waitFor(() => expect(queryClient.getQueryCache().getAll()).toEqual([]));
  }
});

it('keeps a public home if a second page of the same creator was opened and closed', async () => {
  mockApi();
  const lower = visitPublicHome('moon');
  await waitFor(() => expect(lower.result.current.every(isLoaded)).toBe(true));
  const upper = visitPublicHome('moon');
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  upper.unmount();
  lower.rerender({});
  expect(lower.result.current.every(isLoaded)).toBe(true);
});
