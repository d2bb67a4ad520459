/*
 * Tests the shop page with the real query client and theme, while the API's `get` method and parts
 * of the router are replaced. Each test sets the server's response, opens the page and presses
 * what the user would press. The query client is shared, so its cache is cleared after each test.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { setContacts } from '@/core/state';
import { ThemeProvider } from '@/ui/theme';
import { GiftShopPage } from './GiftShopPage';

// The page runs without a navigator here, so these hooks return fixed values. `useFocusEffect`
// becomes a plain effect, as if the screen had the focus as long as it is mounted.
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/gift-shop',
  useNavigation: () => ({ isFocused: () => true }),
  useLocalSearchParams: () => ({ contactId: 'noa' }),
  useFocusEffect: (effect: () => () => void) =>
    jest.requireActual('react').useEffect(effect, [effect]),
}));

const get = jest.spyOn(apiClient, 'get');
const bouquet = { id: '9', code: 'hope_bouquet', name: 'Bouquet', price: 1, sold: 0 };

const openShop = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <GiftShopPage />
      </ThemeProvider>
    </QueryClientProvider>,
  );

// The page finds its contact by the `contactId` from the router mock, so the ids must match.
// Otherwise it shows no gifts.
beforeEach(() => setContacts(() => [{ id: 'noa', name: 'Noa', serverId: 'b1', cid: 'c1' }]));
// Remove the cached responses, whose timers would keep Jest running.
afterEach(() => queryClient.clear());

test('the gifts stay visible if a later refetch fails', async () => {
  // Retry failed requests without a delay, so that the error appears before `findByRole` gives up.
  queryClient.setDefaultOptions({ queries: { retryDelay: 0 } });
  get.mockRejectedValue(new Error('Network Error'));
  openShop();
  const retryButton = await screen.findByRole('button', { name: i18n.t('重试') });

  get.mockResolvedValue({ products: [bouquet] });
  fireEvent.press(retryButton);
  await screen.findByText(/Bouquet/);

  // Forget the earlier calls, so that the check below proves that a refetch took place. Without
  // it, the test would also pass if nothing was requested.
  get.mockClear().mockRejectedValue(new Error('Network Error'));
  await act(() => queryClient.invalidateQueries({ queryKey: [queryKeys.giftList] }));
  expect(get).toHaveBeenCalled();
  expect(screen.getByText(/Bouquet/)).toBeOnTheScreen();
});

test('another gift opens with its details, and keeps the typed message', async () => {
  // Both gifts have the same `name`, but the test expects the second one to appear as "Beam". The
  // two must look different, because `findByText` fails if several elements match.
  get.mockResolvedValue({ products: [bouquet, { ...bouquet, id: '8', code: 'love_heart' }] });
  const pageView = jest.spyOn(sensorTrack, 'pageView').mockReturnValue();
  openShop();
  // Goes from the list through the gift's details to the form, and returns the message field.
  const openForm = async (gift: RegExp) => {
    fireEvent.press(await screen.findByText(gift));
    fireEvent.press(screen.getByText(i18n.t('立即购买')));
    return screen.getByLabelText(i18n.t('礼物赠言'));
  };
  fireEvent.changeText(await openForm(/Bouquet/), 'For you');
  // Drop the page views of the first gift, so that only those of the second are compared.
  pageView.mockClear();
  expect(await openForm(/Beam/)).toHaveDisplayValue('For you');
  expect(pageView.mock.calls).toMatchObject([
    [{ content_info: { id: '8' }, event_info: { current_page_name: 'GIFT_DETAIL' } }],
    [{ content_info: { id: '8' }, event_info: { current_page_name: 'GIFT_CHECKOUT' } }],
  ]);
});
