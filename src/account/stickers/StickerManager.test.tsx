import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { onlineManager, QueryClientProvider } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { mockApi } from '@/session/testing';
import { StickerManager } from './StickerManager';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/core/remote-config', () => ({
  getStickerConfigList: async () => ({
    categories: ['Cats', 'Dogs'].map((name) => ({ id: name, name, image: 'a', stickers: [] })),
  }),
}));

afterEach(() => {
  cleanup();
  onlineManager.setOnline(true);
  // Clear the cache, because its timers would keep the test process running.
  queryClient.clear();
});

const open = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <StickerManager />
    </QueryClientProvider>,
  );

test('if the collection cannot be loaded, no category can be added', async () => {
  // Speed up the test: while the device is offline, `queryClient` has no delay between retries.
  onlineManager.setOnline(false);
  mockApi({ 'GET /v1/emoji/list': { status: 0 } });
  open();
  fireEvent.press(await screen.findByRole('button', { name: 'Try again' }));
  expect(screen.queryByText('Cats')).toBeNull();
});

test('the store stays visible if adding to an empty collection fails', async () => {
  mockApi({
    'GET /v1/emoji/list': { body: [] },
    'GET /v1/emoji/entitlement': { body: { currentOfficialEmojis: 0, maxOfficialEmojis: 1 } },
  });
  open();
  const add = () => screen.getAllByRole('button', { name: 'Add' })[0]!;
  await waitFor(() => expect(add()).toBeEnabled());
  onlineManager.setOnline(false);
  const calls = mockApi({
    'GET /v1/emoji/list': { status: 0 },
    'POST /v1/emoji/upload_official_emoji': { status: 0 },
  });
  fireEvent.press(add());
  // The first request adds the stickers, but its response is lost. The app then requests the
  // collection three times, to check whether the stickers were added.
  await waitFor(() => expect(calls).toHaveLength(4));
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(add()).toBeEnabled();
});

test('a full collection accepts no category until another one is removed', async () => {
  let added = ['Cats'];
  mockApi({
    'GET /v1/emoji/list': () => ({
      body: added.map((id) => ({ id, name: id, source: 'official' })),
    }),
    'GET /v1/emoji/entitlement': () => ({
      body: { currentOfficialEmojis: added.length, maxOfficialEmojis: 1 },
    }),
    'POST /v1/emoji/delete': () => {
      added = [];
      return {};
    },
    'POST /v1/emoji/upload_official_emoji': (body) => {
      added = [(JSON.parse(String(body)) as { id: string }).id];
      return {};
    },
  });
  open();
  const button = (name: string) => screen.getByRole('button', { name });
  await waitFor(() => expect(button('Remove')).toBeEnabled());
  expect(button('Add')).toBeDisabled();
  fireEvent.press(button('Remove'));
  const addDogs = () => screen.getAllByRole('button', { name: 'Add' })[1]!;
  await waitFor(() => expect(addDogs()).toBeEnabled());
  fireEvent.press(addDogs());
  await waitFor(() => expect(button('Add')).toBeDisabled());
  expect(added).toEqual(['Dogs']);

  // Press "Remove" and then "Add". The button changes immediately, and only the last press counts.
  fireEvent.press(button('Remove'));
  fireEvent.press(addDogs());
  expect(button('Remove')).toBeEnabled();
  await waitFor(() => expect(button('Add')).toBeDisabled());
  expect(added).toEqual(['Dogs']);
});
