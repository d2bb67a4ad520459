import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { useInfiniteFetchAll, type PaginatedResponse } from './useInfiniteFetchAll';

type Page = PaginatedResponse<string>;

function load(fetcher: (params: { page: number; size?: number }) => Promise<Page>) {
  const client = new QueryClient({
    defaultOptions: { queries: { retry: false, gcTime: Infinity } },
  });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  );
  const options = { queryKey: ['list'], fetcher, baseParams: { size: 2 } };
  return renderHook(() => useInfiniteFetchAll<string, { size?: number }>(options), { wrapper });
}

const createOldPage = (page: number, hasMore: boolean, data = [`item ${page}`]) => ({
  data,
  page,
  hasMore,
});

test.each<[string, Page[], string[]]>([
  [
    'of a newer endpoint',
    [1, 2, 3].map((page) => ({
      data: [`item ${page}`],
      pagination: { page, hasMore: page < 3 },
    })),
    ['item 1', 'item 2', 'item 3'],
  ],
  [
    'of an older endpoint',
    [createOldPage(1, true), { ...createOldPage(2, false), pagination: null }],
    ['item 1', 'item 2'],
  ],
  ['of an empty list', [createOldPage(1, false, [])], []],
  [
    'until the server repeats a page',
    [createOldPage(1, true), createOldPage(1, true)],
    ['item 1', 'item 1'],
  ],
])('fetches all pages %s', async (_, pages, expected) => {
  const fetcher = jest.fn(async ({ page }: { page: number; size?: number }) => pages[page - 1]!);
  const { result } = load(fetcher);
  await waitFor(() => expect(result.current.hasNextPage || result.current.isFetching).toBe(false));
  expect(result.current.list).toEqual(expected);
  expect(fetcher.mock.calls).toEqual(pages.map((__, index) => [{ page: index + 1, size: 2 }]));
});

test('a failed page is fetched again only by a refetch', async () => {
  let isDown = true;
  const fetcher = jest.fn(async ({ page }: { page: number }) => {
    if (page === 2 && isDown) throw new Error('Down');
    return createOldPage(page, page < 2);
  });
  const { result } = load(fetcher);
  await waitFor(() => expect(result.current.error).toEqual(new Error('Down')));
  await act(async () => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(fetcher).toHaveBeenCalledTimes(2);
  expect(result.current.list).toEqual(['item 1']);

  isDown = false;
  await act(async () => void (await result.current.refetch()));
  await waitFor(() => expect(result.current.list).toEqual(['item 1', 'item 2']));
});
