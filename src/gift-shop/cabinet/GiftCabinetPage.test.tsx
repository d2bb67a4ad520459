import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, giftCodeToNameAtom, setContacts } from '@/core/state';
import { createAudioPlayer } from '@/platform/audio/createAudioPlayer';
import { createObservableState } from '@/platform/audio/createObservableState';
import { INITIAL_PLAYER_STATE } from '@/platform/audio/initialStates';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import type { GiftCabinetEntry } from '../catalogue/records';
import { getDayNumberInChat } from './getDayNumberInChat';
import { GiftCabinetPage } from './GiftCabinetPage';

jest.mock('@/platform/audio/startRecording', () => ({}));
jest.mock('@/platform/audio/device', () => ({ setAudioMode: async () => undefined }));
jest.mock('@/platform/audio/createAudioPlayer', () => ({ createAudioPlayer: jest.fn() }));
let mockParams: object;
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/gift-shop/cabinet',
  useLocalSearchParams: () => mockParams,
  useFocusEffect: (effect: () => () => void) =>
    jest.requireActual('react').useEffect(effect, [effect]),
}));

const entry = (id: string, changes: Partial<GiftCabinetEntry> = {}): GiftCabinetEntry => ({
  ...{ id, orderId: 'o', idempotencyKey: 'k' },
  ...{ giftedAt: Date.UTC(2026, 0, 5), productCode: 'love_heart' },
  ...{ voiceStatus: 'pending', heartVoiceText: `Thanks for ${id}` },
  ...changes,
});
const createEntryWithRecording = (id: string) =>
  entry(id, {
    voiceStatus: 'ready',
    heartVoiceAudio: { audioUrl: `https://x/${id}.wav`, audioDuration: 4.2 },
  });

/**
 * The responses of the mocked server, by the `loadMoreKey` in the request, or `first` for the first
 * page. If there is no response for a key, the request fails.
 */
let pages: Record<string, object>;
let requestedPages: string[];

beforeEach(() => {
  queryClient.clear();
  requestedPages = [];
  mockParams = { contactId: 'noa' };
  setContacts(() => [{ id: 'noa', name: 'Noa', serverId: 'b1', cid: 'c1' }]);
  atomStore.set(giftCodeToNameAtom, { love_heart: 'Beam' });
  jest.spyOn(apiClient, 'get').mockImplementation(async (path, query) => {
    if (path.endsWith('/details')) return { createdAt: '2026-01-03T12:00:00Z' };
    if (path.endsWith('/products/')) {
      requestedPages.push('names');
      return { products: [{ id: '9', code: 'hope_bouquet', name: '?', price: 1, sold: 0 }] };
    }
    const { loadMoreKey = 'first' } = query as { loadMoreKey?: string };
    requestedPages.push(loadMoreKey);
    if (!pages[loadMoreKey]) throw new Error('down');
    return pages[loadMoreKey];
  });
});

afterAll(() => queryClient.clear());

const cabinetScreen = () => (
  <QueryClientProvider client={queryClient}>
    <ThemeProvider>
      <GiftCabinetPage />
    </ThemeProvider>
  </QueryClientProvider>
);

async function openCabinet() {
  const page = render(cabinetScreen());
  await waitForRequests();
  return page;
}
/** Waits until the screen has stopped sending requests. */
const waitForRequests = () =>
  act(async () => {
    for (let known = -1; known < requestedPages.length;) {
      known = requestedPages.length;
      await new Promise((resolve) => setTimeout(resolve, 30));
    }
  });

test.each([
  ['on the first day of the chat', 10, 1],
  ['after one day', 24, 2],
  ['before the start of the chat', -30, 1],
])('a gift given %s has the right day', (_, hours, day) => {
  expect(getDayNumberInChat(hours * 3_600_000, 0)).toBe(day);
  expect(getDayNumberInChat(hours * 3_600_000)).toBe(1);
});

test('the search for a gift loads further pages, and stops after an error', async () => {
  mockParams = { contactId: 'noa', cabinetEntryId: 'c' };
  pages = {
    first: { entries: [entry('a')], nextLoadMoreKey: 'second' },
    second: { entries: [entry('b')], nextLoadMoreKey: 'third' },
  };
  await openCabinet();
  expect(requestedPages).toEqual(['first', 'second', 'third']);
  screen.getByText('Thanks for b');
  screen.getAllByText(i18n.t('这是你们相识的第 {{days}} 天', { days: 2 }));

  pages.third = { entries: [entry('c', { productCode: 'hope_bouquet' })], nextLoadMoreKey: 'more' };
  fireEvent.press(screen.getByText(i18n.t('加载更多')));
  await waitForRequests();
  // The third page contains the gift, so the app loads no further page, and only fetches the names
  // of the gifts.
  expect(requestedPages.slice(3)).toEqual(['third', 'names']);
  screen.getByText(i18n.t('「{{name}}」', { name: i18n.t('gift.hope_bouquet.name') }));
});

test('a link to another gift of the same role opens the cabinet again', async () => {
  mockParams = { contactId: 'noa', cabinetEntryId: 'a' };
  pages = { first: { entries: [entry('a'), entry('b')] } };
  const { rerender } = await openCabinet();
  mockParams = { contactId: 'noa', cabinetEntryId: 'b' };
  rerender(cabinetScreen());
  await waitForRequests();
  expect(requestedPages).toEqual(['first', 'first']);
});

test.each([
  [
    'the request fails',
    () => (pages = {}),
    () => fireEvent.press(screen.getByText(i18n.t('重试'))),
  ],
  [
    "the id of the role's chat is not known yet",
    () => setContacts(([role]) => [{ ...role!, cid: undefined }]),
    () => act(() => setContacts(([role]) => [{ ...role!, cid: 'c1' }])),
  ],
])('the cabinet does not look empty if %s', async (_, prepare, retry) => {
  prepare();
  await openCabinet();
  expect(screen.queryByText(i18n.t('礼物柜空空如也'))).toBeNull();
  pages = { first: { entries: [] } };
  retry();
  await waitForRequests();
  screen.getByText(i18n.t('礼物柜空空如也'));
});

test('the search for a gift continues after the gifts were loaded again', async () => {
  mockParams = { contactId: 'noa', cabinetEntryId: 'b' };
  const neverEndingRequest = new Promise(() => {});
  pages = {
    first: { entries: [entry('a')], nextLoadMoreKey: 'second' },
    second: neverEndingRequest,
  };
  await openCabinet();
  pages.second = { entries: [entry('b')] };
  // Reload the gifts, as after a purchase. The reload cancels the request for the second page.
  await act(() => queryClient.invalidateQueries({ queryKey: [queryKeys.giftList] }));
  await waitForRequests();
  screen.getByText('Thanks for b');
});

test('a recording that fails to load shows an error and can be played again, and stops with the screen', async () => {
  const players: Record<string, ReturnType<typeof createPlayer>> = {};
  function createPlayer() {
    const { change, ...state } = createObservableState(INITIAL_PLAYER_STATE);
    const play = () => change({ isPlaying: true });
    const pause = () => change({ isPlaying: false });
    const seekTo = jest.fn(async () => undefined);
    return { ...state, change, play, pause, seekTo, release: pause };
  }
  jest.mocked(createAudioPlayer).mockImplementation((uri) => (players[uri] = createPlayer()));
  pages = { first: { entries: [createEntryWithRecording('a'), createEntryWithRecording('b')] } };
  const { unmount } = await openCabinet();
  const [a, b] = ['https://x/a.wav', 'https://x/b.wav'] as const;
  const clock = jest.spyOn(performance, 'now');
  const press = async (at: number) => {
    // Let 600 ms pass between two presses, because buttons ignore double presses within 500 ms.
    clock.mockReturnValue(clock.getMockImplementation() ? performance.now() + 600 : 0);
    fireEvent.press(screen.getAllByRole('button', { name: /5"/ })[at]!);
    await waitForRequests();
  };
  const playing = () => [a, b].map((uri) => !!players[uri]?.getState().isPlaying);
  const showError = jest.spyOn(toast, 'error');
  const change = async (uri: string, changes: object) => {
    act(() => players[uri]!.change(changes));
    await waitForRequests();
  };

  expect(players).toEqual({});
  await press(0);
  await change(a, { isLoaded: true });
  expect(playing()).toEqual([true, false]);
  await press(1);
  expect(playing()).toEqual([false, true]);

  const failed = players[b];
  await change(b, { hasFailed: true });
  expect(showError).toHaveBeenCalledTimes(1);
  await press(1);
  expect(players[b]).not.toBe(failed);
  await change(b, { isLoaded: true });
  expect(playing()).toEqual([false, true]);

  unmount();
  expect(playing()).toEqual([false, false]);
});
