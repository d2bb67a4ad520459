import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { ActivityIndicator } from 'react-native';
import { API_ERROR_TOAST } from '@/core/api';
import { queryClient } from '@/core/query';
import { atomStore, favoritesAtom, setContacts } from '@/core/state';
import type { FavoriteItem } from '@/model';
import { useVoiceClipPlayer } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { ThemeProvider } from '@/ui/theme';
import { FavoriteDetailScreen } from './detail/FavoriteDetailScreen';
import { FavoritesScreen } from './list/FavoritesScreen';

jest.mock('@/platform/audio', () => ({ useVoiceClipPlayer: jest.fn() }));
// Replace this component, because Jest cannot run its gestures.
jest.mock('react-native-gesture-handler/ReanimatedSwipeable', () => ({
  __esModule: true,
  default: ({ children }: { children: unknown }) => children,
}));
const showError = jest.spyOn(toast, 'error').mockImplementation();
const showSuccess = jest.spyOn(toast, 'success').mockImplementation();

const PATH = '/v1/chat/messages/favorites/';

const createFavorite = (id: string, type = 'TEXT') => ({
  id,
  cid: 'cid',
  clientMessageId: `m-${id}`,
  clientMessageTs: Date.UTC(2026, 0, 5),
  type,
  message: { type, senderType: 'BOT', senderId: 'bot', textContent: { text: `words of ${id}` } },
});

/**
 * The pages on the simulated server, by `loadMoreKey`. The key of the first page is "first".
 * Requests for missing pages fail.
 */
let pages: Record<string, { favorites: object[]; hasMore?: boolean; loadMoreKey?: string }>;
let requestedPages: string[];
const getPage = (_: unknown, { params }: { params?: { loadMoreKey?: string } }) => {
  const key = params?.loadMoreKey ?? 'first';
  requestedPages.push(key);
  return pages[key] ? { body: { hasMore: false, ...pages[key] } } : { status: 500 };
};

function open() {
  const Empty = () => null;
  renderRouter(
    {
      index: Empty,
      'more/favorites': FavoritesScreen,
      'more/favorite-detail': FavoriteDetailScreen,
    },
    {
      wrapper: ({ children }) => (
        <QueryClientProvider client={queryClient}>
          <ThemeProvider>{children}</ThemeProvider>
        </QueryClientProvider>
      ),
    },
  );
  act(() => router.push('/more/favorites'));
}

/** Waits until buttons accept the next press. They ignore a second press within half a second. */
const pause = () => act(() => jest.advanceTimersByTime(500));
function press(text: string) {
  pause();
  fireEvent.press(screen.getByText(text));
}
function askToRemove(index: number) {
  pause();
  fireEvent(screen.getAllByRole('button', { name: /^Details/ })[index]!, 'accessibilityAction', {
    nativeEvent: { actionName: 'unfavorite' },
  });
}

beforeEach(() => {
  jest.clearAllMocks();
  queryClient.clear();
  storeSession('anna');
  setContacts(() => [{ id: 'mika', serverId: 'bot', cid: 'cid', name: 'Mika' }]);
  requestedPages = [];
});
afterAll(() => queryClient.clear());

test('failed pages can be loaded again without losing the list, and repeated pages end it', async () => {
  pages = {};
  mockApi({ [`GET ${PATH}`]: getPage });
  open();
  await screen.findByText('Try again');
  expect(screen.queryByText('No favorites yet')).toBeNull();
  pages = {
    first: { favorites: [createFavorite('a')], hasMore: true, loadMoreKey: 'second' },
    second: {
      favorites: [createFavorite('a'), createFavorite('b')],
      hasMore: true,
      loadMoreKey: 'second',
    },
  };
  press('Try again');
  await screen.findByText('words of a');
  const second = pages.second!;
  delete pages.second;
  press('Pull up to load more');
  await waitFor(() => expect(requestedPages.at(-1)).toBe('second'));
  await screen.findByText('Pull up to load more');
  screen.getByText('words of a');
  pages.second = second;
  press('Pull up to load more');
  await screen.findByText('words of b');
  expect(screen.getAllByText('words of a')).toHaveLength(1);
  await screen.findByText("That's all");
});

test('removes the confirmed favorite once, and closes only its own dialog', async () => {
  pages = { first: { favorites: [createFavorite('a'), createFavorite('b')] } };
  atomStore.set(favoritesAtom, [{ messageId: 'm-a' }, { messageId: 'm-b' }] as FavoriteItem[]);
  const resolveRequests: ((answer: object) => void)[] = [];
  const calls = mockApi({
    [`GET ${PATH}`]: getPage,
    [`DELETE ${PATH}`]: () => new Promise((resolve) => resolveRequests.push(resolve)),
  });
  const removals = () => calls.filter((call) => call.startsWith('DELETE')).length;
  open();
  await screen.findByText('words of b');
  askToRemove(0);
  press('Unfavorite');
  await waitFor(() => expect(resolveRequests).toHaveLength(1));
  press('Unfavorite');
  press('Cancel');
  askToRemove(1);
  expectLogs('Failed to unfavorite');
  await act(async () => resolveRequests[0]!({ status: 500 }));
  await waitFor(() => expect(showError).toHaveBeenCalledTimes(1));
  expect(removals()).toBe(1);
  screen.getByText('words of a');

  // Confirm the dialog for the second favourite, which is still open.
  press('Unfavorite');
  await waitFor(() => expect(resolveRequests).toHaveLength(2));
  pages = {};
  await act(async () => resolveRequests[1]!({}));
  await waitFor(() => expect(screen.queryByText('words of b')).toBeNull());
  expect(showSuccess).toHaveBeenCalledTimes(1);
  expect(atomStore.get(favoritesAtom)).toEqual([{ messageId: 'm-a' }]);
});

test('a favorite whose message was deleted can still be removed', async () => {
  pages = { first: { favorites: [createFavorite('a')] } };
  const answer = { status: 404, body: { message: 'MessageNotFound' } };
  mockApi({ [`GET ${PATH}`]: getPage, [`DELETE ${PATH}`]: () => answer });
  open();
  await screen.findByText('words of a');
  askToRemove(0);
  pages = {};
  press('Unfavorite');
  await waitFor(() => expect(screen.queryByText('words of a')).toBeNull());
  // The success toast has the same id as the API client's error toast, so that it replaces the
  // error of an earlier attempt.
  expect(showSuccess).toHaveBeenCalledWith('Removed from favorites', API_ERROR_TOAST);
});

test('a voice message without a duration is not shown as loading', async () => {
  const audio = { isPlaying: false, isLoading: false, hasFailed: false };
  const controls = { toggle: () => true, pause: () => undefined };
  jest.mocked(useVoiceClipPlayer).mockReturnValue({ ...audio, ...controls });
  pages = { first: { favorites: [createFavorite('a', 'AUDIO')] } };
  mockApi({ [`GET ${PATH}`]: getPage });
  open();
  await screen.findByRole('button', { name: 'Voice' });
  expect(screen.UNSAFE_queryAllByType(ActivityIndicator)).toHaveLength(0);
});

test('a favorite opens after a press but not after a swipe, and returning fetches the list again', async () => {
  pages = { first: { favorites: [createFavorite('a')] } };
  mockApi({ [`GET ${PATH}`]: getPage });
  open();
  await screen.findByText('words of a');
  pause();
  const arrow = screen.getByRole('button', { name: /^Details/ });
  // In browsers, a swipe with the mouse ends with a click.
  fireEvent(arrow, 'pressIn', { nativeEvent: { pageX: 300 } });
  fireEvent.press(arrow, { nativeEvent: { pageX: 200 } });
  expect(screen.queryByText('Details')).toBeNull();
  pause();
  fireEvent.press(arrow, { nativeEvent: {} });
  await screen.findByText('Details');
  pages = { first: { favorites: [createFavorite('c')] } };
  act(() => router.back());
  await screen.findByText('words of c');
  expect(requestedPages).toEqual(['first', 'first']);

  act(() => router.push('/more/favorite-detail?id=unknown'));
  await screen.findByText('Message not found');
});
