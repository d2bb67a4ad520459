import { notifyManager, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { AxiosError } from 'axios';
import { ActivityIndicator } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, chargePopupAtom } from '@/core/state';
import { analyticsClient } from '@/platform/analytics';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import { VoiceCallRechargeSheet } from './VoiceCallRechargeSheet';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/trtc/call',
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/core/diagnostics', () => ({
  ...jest.requireActual('@/core/diagnostics'),
  logger: { error: jest.fn(), warning: jest.fn(), log: jest.fn() },
}));

notifyManager.setScheduler((notify) => notify());

const [smallPackage, largePackage] = [
  { id: 'small', callMinutes: 10, price: 80 },
  { id: 'large', callMinutes: 30, price: 220 },
];
let products: object[];
let asset: object;
const createAsset = (balance: number, callMinutesBalance = 0) => ({
  balance,
  callMinutesBalance,
  dailyAssets: [
    { date: '2026-03-02', callMinutesTotal: 7, callMinutesUsed: 7 },
    { date: '2026-03-01', callMinutesTotal: 5, callMinutesUsed: 0 },
  ],
});

jest.spyOn(apiClient, 'get').mockImplementation(async (path) => {
  if (path === '/v1/store/products') return { products };
  return { asset };
});
const post = jest.spyOn(apiClient, 'post');
const track = jest.spyOn(analyticsClient, 'track').mockImplementation();
const onPurchase = jest.fn();
const refreshMinutes = jest.fn();

const renderSheet = (show = true) => (
  <QueryClientProvider client={queryClient}>
    <ThemeProvider>
      <VoiceCallRechargeSheet
        show={show}
        roleId="noa"
        roleTitle="Noa"
        callId="call"
        onPurchase={onPurchase}
        refreshMinutes={refreshMinutes}
        onClose={() => {}}
      />
    </ThemeProvider>
  </QueryClientProvider>
);

const button = (name: string) => screen.getByRole('button', { name: i18n.t(name) });
const press = (name: string) => act(async () => void fireEvent.press(button(name)));
const getEvents = () => track.mock.calls.map(([event]) => event);

async function open(): Promise<void> {
  render(renderSheet());
  await waitFor(() => expect(button('确定')).toBeEnabled());
  track.mockClear();
}

beforeEach(() => {
  jest.clearAllMocks();
  onPurchase.mockReset();
  queryClient.clear();
  atomStore.set(chargePopupAtom, false);
  products = [smallPackage, largePackage];
  asset = createAsset(80);
  post.mockImplementation(async () => {
    asset = createAsset(0, 10);
    return { product: { ...smallPackage, id: 'purchase' } };
  });
});
afterAll(() => queryClient.clear());

it('sells a package whose price equals the balance', async () => {
  render(renderSheet());
  expect(button('确定')).toBeDisabled();
  expect(screen.UNSAFE_getAllByType(ActivityIndicator)).toHaveLength(1);
  await screen.findByText(i18n.t('通话时长已用尽，每日免费通话{{count}}分钟', { count: 7 }));
  await press('确定');
  await press('购买');
  const option = { productId: 'small', minutes: 10, pirraPrice: 80 };
  await waitFor(() => expect(onPurchase).toHaveBeenCalledWith(option, 'purchase'));
  const orders = post.mock.calls.map(([path, order]) => [path, order]);
  expect(orders).toEqual([['/v1/store/purchase', { productId: 'small' }]]);
  expect(getEvents()).toEqual(['consume_window_view', 'consume_window_click', 'consume_click']);
  expect(track.mock.lastCall![1]).toMatchObject({
    page_info$$id: 'noa',
    content_info$$id: 'call',
    payment_info$$content: '10分钟/80pirra',
    payment_info$$session_id: sensorTrack.session_id,
  });

  screen.rerender(renderSheet(false));
  expect(sensorTrack.session_id).toBe('');
});

it('does not sell a package that costs more than the balance', async () => {
  asset = createAsset(79);
  await open();
  fireEvent.press(button('确定'));
  // Pressing the button first fetches the current balance. Until the response arrives, the button
  // is disabled.
  expect(button('确定')).toBeDisabled();
  await waitFor(() => expect(button('确定')).toBeEnabled());
  expect(screen.queryByText(i18n.t('确认购买'))).toBeNull();
  expect(atomStore.get(chargePopupAtom)).toBe(true);
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(getEvents()).toEqual(['consume_window_click']);
});

it('does not claim that the minutes have arrived if the server adds them later', async () => {
  post.mockResolvedValue({ product: smallPackage });
  await open();
  await press('确定');
  await press('购买');
  await waitFor(() => expect(onPurchase).toHaveBeenCalled());
  const text = i18n.t('购买成功，但时长到账延迟，请稍后刷新重试');
  expect(toast.error).toHaveBeenCalledWith(text, expect.anything());
  expect(toast.success).not.toHaveBeenCalled();
});

const clicks = ['consume_window_click', 'consume_click'];
it.each([
  ['but the minutes arrive', true, 1, clicks],
  ['and no minutes arrive', false, 0, [...clicks, 'consume_failed']],
])('when the response is lost, %s', async (_case, hasArrived, purchases, events) => {
  post.mockImplementation(async () => {
    if (hasArrived) asset = createAsset(0, 10);
    throw new AxiosError('Network Error', AxiosError.ERR_NETWORK);
  });
  await open();
  await press('确定');
  await press('购买');
  await waitFor(() => expect(button('确定')).toBeEnabled());
  expect(onPurchase).toHaveBeenCalledTimes(purchases);
  expect(toast.error).toHaveBeenCalledTimes(1 - purchases);
  expect(getEvents()).toEqual(events);
});

it('reports a purchase as successful even if the call fails to continue', async () => {
  onPurchase.mockRejectedValue(new Error('No room'));
  await open();
  await press('确定');
  await press('购买');
  await waitFor(() => expect(onPurchase).toHaveBeenCalled());
  expect(getEvents()).toEqual(clicks);
  expect(toast.error).not.toHaveBeenCalled();
  expect(toast.success).toHaveBeenCalledTimes(1);
});

it('does not continue a call that the user has left during the purchase, but notifies the next one', async () => {
  let finishPurchase = (_: object) => {};
  post.mockImplementation(() => new Promise((resolve) => (finishPurchase = resolve)));
  await open();
  await press('确定');
  await press('购买');
  expect(button('确定')).toBeDisabled();
  screen.rerender(renderSheet(false));
  screen.unmount();
  refreshMinutes.mockClear();
  render(renderSheet());
  // The purchase is still in progress, so the button of the reopened sheet must be disabled.
  // Otherwise, the user could pay twice.
  expect(button('确定')).toBeDisabled();
  asset = createAsset(0, 10);
  await act(async () => finishPurchase({ product: smallPackage }));
  await waitFor(() => expect(toast.success).toHaveBeenCalledTimes(1));
  expect(onPurchase).not.toHaveBeenCalled();
  await waitFor(() => expect(refreshMinutes).toHaveBeenCalledTimes(1));
  expect(post).toHaveBeenCalledTimes(1);
});

it('selects no other package when the chosen one is no longer sold', async () => {
  await open();
  fireEvent.press(screen.getAllByRole('radio')[1]!);
  products = [smallPackage];
  await act(() => queryClient.invalidateQueries({ queryKey: [queryKeys.storeProducts] }));
  expect(button('确定')).toBeDisabled();
  fireEvent.press(screen.getByRole('radio'));
  expect(button('确定')).toBeEnabled();
});

it('sells the package in the confirmation even if the packages on sale have changed meanwhile', async () => {
  await open();
  await press('确定');
  products = [largePackage];
  await act(() => queryClient.invalidateQueries({ queryKey: [queryKeys.storeProducts] }));
  screen.getByText(i18n.t('{{pirra}}pirra购买{{count}}分钟通话时长', { pirra: 80, count: 10 }));
  await press('购买');
  await waitFor(() => expect(onPurchase).toHaveBeenCalled());
  expect(post.mock.lastCall![1]).toEqual({ productId: 'small' });
});
