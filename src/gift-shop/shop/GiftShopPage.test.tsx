import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { setContacts } from '@/core/state';
import { ThemeProvider } from '@/ui/theme';
import { GiftShopPage } from './GiftShopPage';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/gift-shop',
  useNavigation: () => ({ isFocused: () => true }),
  useLocalSearchParams: () => ({ contactId: 'noa' }),
  useFocusEffect: (effect: () => () => void) =>
    jest.requireActual('react').useEffect(effect, [effect]),
}));

// Remove the cached responses, whose timers would keep Jest running.
afterEach(() => queryClient.clear());

test('the gifts stay visible if a later refetch fails', async () => {
  queryClient.setDefaultOptions({ queries: { retryDelay: 0 } });
  setContacts(() => [{ id: 'noa', name: 'Noa', serverId: 'b1', cid: 'c1' }]);
  const get = jest.spyOn(apiClient, 'get');
  get.mockRejectedValue(new Error('Network Error'));
  render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <GiftShopPage />
      </ThemeProvider>
    </QueryClientProvider>,
  );
  const retryButton = await screen.findByRole('button', { name: i18n.t('重试') });

  const bouquet = { id: '9', code: 'hope_bouquet', name: 'Bouquet', price: 1, sold: 0 };
  get.mockResolvedValue({ products: [bouquet] });
  fireEvent.press(retryButton);
  await screen.findByText(/Bouquet/);

  get.mockClear().mockRejectedValue(new Error('Network Error'));
  await act(() => queryClient.invalidateQueries({ queryKey: [queryKeys.giftList] }));
  expect(get).toHaveBeenCalled();
  expect(screen.getByText(/Bouquet/)).toBeOnTheScreen();
});
