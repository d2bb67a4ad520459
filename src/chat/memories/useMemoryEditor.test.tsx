import { QueryClientProvider } from '@tanstack/react-query';
import { act, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect } from 'react';
import { Alert } from 'react-native';
import { queryClient } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { getMemoryListByCid, setMemoryListByCid } from '@/roles/memorySync';
import { mockApi, storeSession } from '@/session/testing';
import { getMemoryRenderKey } from './memoryIds';
import { useMemoryEditor } from './useMemoryEditor';

allowLogs('Failed to send a memory');

const alert = jest.spyOn(Alert, 'alert').mockImplementation();

const MEMORIES = '/v1/chat/memories/';
const PAGE = 30;
const stored = Array.from({ length: 65 }, (_, index) => ({
  id: `id-${index}`,
  clientMemoryId: `client-${index}`,
  clientMemoryTs: Date.UTC(2026, 5, 1) - index,
  content: `memory ${index}`,
}));
const pages = {
  [`GET ${MEMORIES}`]: (_: unknown, { params }: { params?: { loadMoreKey?: string } }) => {
    const start = Number(params?.loadMoreKey ?? 0);
    const end = start + PAGE;
    const memories = stored.slice(start, end);
    return { body: { memories, hasMore: end < stored.length, loadMoreKey: String(end) } };
  },
};

let screen: ReturnType<typeof useMemoryEditor>;
function MemoriesScreen() {
  const shown = useMemoryEditor(useContact('noa').contact!);
  useEffect(() => {
    screen = shown;
  });
  return null;
}

function open() {
  const Empty = () => null;
  const { getPathname } = renderRouter(
    { _layout: () => <Stack />, index: Empty, chat: Empty, 'chat/memories': MemoriesScreen },
    {
      wrapper: ({ children }) => (
        <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
      ),
    },
  );
  act(() => router.push('/chat'));
  act(() => router.push('/chat/memories'));
  return getPathname;
}

beforeEach(() => {
  jest.clearAllMocks();
  queryClient.clear();
  storeSession('anna');
  setContacts(() => [{ id: 'noa', serverId: 'bot', cid: 'cid', name: 'Noa' }]);
  setMemoryListByCid('cid', stored.slice(0, PAGE));
});

test('loads the next page even if the end of the list was reached before the first page', async () => {
  mockApi(pages);
  open();
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(2 * PAGE));
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(stored.length));
});

test('loads the next page even if the end was reached while the first page is fetched again', async () => {
  mockApi(pages);
  open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  act(() => screen.reload());
  // React Query uses a timer to schedule the re-render, so run the timer.
  act(() => void jest.runOnlyPendingTimers());
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(2 * PAGE));
});

test('a page that fails does not hide the loaded memories, and can be loaded again', async () => {
  const getPage = pages[`GET ${MEMORIES}`]!;
  mockApi({
    [`GET ${MEMORIES}`]: (data: unknown, config: Parameters<typeof getPage>[1]) =>
      config.params?.loadMoreKey === String(2 * PAGE) ? { status: 500 } : getPage(data, config),
  });
  open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(2 * PAGE));
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.hasFailed).toBe(true));
  expect(screen.list).toHaveLength(2 * PAGE);

  mockApi(pages);
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(stored.length));
});

test('a page that arrives during a failing save stays in the list', async () => {
  let sendPage = () => {};
  const nextPage = new Promise<void>((resolve) => (sendPage = resolve));
  let failSave = () => {};
  const failure = new Promise<void>((resolve) => (failSave = resolve));
  const getPage = pages[`GET ${MEMORIES}`]!;
  mockApi({
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    [`POST ${MEMORIES}`]: () => failure.then(() => ({ status: 500 })),
    [`GET ${MEMORIES}`]: async (data: unknown, config: Parameters<typeof getPage>[1]) => {
      if (config.params?.loadMoreKey) await nextPage;
      return getPage(data, config);
    },
  });
  open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  act(() => screen.start());
  act(() => screen.loadMore());
  act(() => screen.writeDraft('tea'));
  let saving = Promise.resolve();
  act(() => void (saving = screen.save()));
  sendPage();
  await waitFor(() => expect(screen.list).toHaveLength(2 * PAGE + 1));
  act(() => screen.writeDraft('typed too late'));
  expect(screen.draft).toBe('');
  failSave();
  await act(() => saving);
  expect(screen.list).toHaveLength(2 * PAGE + 1);
});

test('a page that arrives while the user is asked whether to save stays in the list', async () => {
  mockApi({
    ...pages,
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    [`POST ${MEMORIES}`]: { status: 500 },
  });
  open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  act(() => screen.start());
  act(() => screen.writeDraft('tea'));
  act(() => router.back());
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(2 * PAGE));
  const saveButton = alert.mock.lastCall![2]!.at(-1)!;
  act(() => saveButton.onPress!());
  await waitFor(() => expect(screen.isSaving).toBe(false));
  expect(screen.list).toHaveLength(2 * PAGE + 1);
});

test('the next page does not remove a memory that the role has added in the meantime', async () => {
  mockApi(pages);
  open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  const added = {
    id: 'added',
    clientMemoryId: 'added',
    content: 'added',
    clientMemoryTs: Date.now(),
  };
  act(() => setMemoryListByCid('cid', [added, ...getMemoryListByCid('cid')]));
  act(() => screen.loadMore());
  await waitFor(() => expect(screen.list).toHaveLength(2 * PAGE + 1));
  expect(getMemoryListByCid('cid')[0]).toEqual(added);
});

test('changes that were saved while another screen was in front are not saved again', async () => {
  const sent: string[] = [];
  mockApi({
    ...pages,
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    [`POST ${MEMORIES}`]: (data) => {
      const memory = JSON.parse(data as string) as (typeof stored)[number];
      sent.push(memory.content);
      return { body: { ...memory, id: 'new' } };
    },
  });
  const getPathname = open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  act(() => screen.start());
  act(() => screen.writeDraft('tea'));
  let saving = Promise.resolve();
  act(() => void (saving = screen.save()));
  act(() => router.push('/chat'));
  await act(() => saving);
  act(() => router.back());
  expect(getPathname()).toBe('/chat/memories');
  expect(screen.canSave).toBe(false);
  await act(() => screen.save());
  expect(sent).toEqual(['tea']);
});

test('a role that exists only on this device shows no loading error after a save', async () => {
  mockApi({ 'POST /v1/ai/text/check': { body: { isApproved: true } } });
  setContacts(() => [{ id: 'noa', name: 'Noa' }]);
  open();
  act(() => screen.start());
  act(() => screen.writeDraft('tea'));
  await act(() => screen.save());
  // A failed request would be repeated a few times, so wait for the last attempt.
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect(screen.list).toMatchObject([{ content: 'tea' }]);
  expect(screen.hasFailed).toBe(false);
});

test('asks before discarding changes, and sends failed changes on the next visit', async () => {
  mockApi({
    ...pages,
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    [`POST ${MEMORIES}`]: { status: 0 },
  });
  const getPathname = open();
  await waitFor(() => expect(screen.isLoading).toBe(false));
  act(() => screen.start());
  // Type a new memory, but do not add it to the list. The app must still ask each time the user
  // tries to leave the screen.
  act(() => screen.writeDraft('tea'));
  act(() => router.back());
  act(() => router.back());
  expect(alert).toHaveBeenCalledTimes(2);
  expect(getPathname()).toBe('/chat/memories');

  // The request fails, but the device keeps the memory, so the user can leave without being asked.
  // `canSave` stays true, so that the user can also try again.
  await act(() => screen.save());
  expect(screen.canSave).toBe(true);
  act(() => router.back());
  expect(alert).toHaveBeenCalledTimes(2);
  expect(getPathname()).toBe('/chat');

  const sent: string[] = [];
  mockApi({
    ...pages,
    [`POST ${MEMORIES}`]: (data) => {
      const memory = JSON.parse(data as string) as (typeof stored)[number];
      sent.push(memory.content);
      stored.unshift({ ...memory, id: 'new' });
      return { body: stored[0] };
    },
  });
  act(() => router.push('/chat/memories'));
  await waitFor(() => expect(screen.list[0]).toMatchObject({ id: 'new', content: 'tea' }));
  expect(sent).toEqual(['tea']);
  expect(getMemoryListByCid('cid').some(({ pendingUpdate }) => pendingUpdate)).toBe(false);
  expect(getContacts()[0]!.memoryList).toHaveLength(PAGE);
  expect(new Set(screen.list.map(getMemoryRenderKey)).size).toBe(PAGE);
});
