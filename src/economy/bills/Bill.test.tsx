import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { getBillsList, type BillRecordQuery } from '@/core/balance';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { Bill } from './Bill';

jest.mock('@/core/balance', () => ({
  ...jest.requireActual('@/core/balance'),
  getBillsList: jest.fn(),
}));
jest.mock('expo-router', () => ({ router: {}, usePathname: () => '/more/bill' }));

/** A request for a page of bills. The test decides when and how the server responds. */
interface PendingRequest extends BillRecordQuery {
  signal: AbortSignal;
  respond: (titles: string[], loadMoreKey?: string) => Promise<void>;
  fail: () => Promise<void>;
}
let requests: PendingRequest[];

const createBill = (title: string) => {
  const createdAt = new Date(2026, 0, 5, 9, 7);
  return { id: title, title, createdAt, updatedAt: createdAt, amount: title === 'free' ? 0 : 1200 };
};

beforeEach(() => {
  jest.useFakeTimers();
  requests = [];
  jest.mocked(getBillsList).mockImplementation(
    (query, signal) =>
      new Promise((resolve, reject) => {
        // Ends the request, and waits until the screen has rendered the result.
        const settle = (finish: () => void) =>
          act(async () => {
            finish();
            await jest.advanceTimersByTimeAsync(0);
          });
        requests.push({
          ...query,
          signal: signal!,
          respond: (titles, loadMoreKey) =>
            settle(() =>
              resolve({ items: titles.map(createBill), hasMore: !!loadMoreKey, loadMoreKey }),
            ),
          fail: () => settle(() => reject(new Error('down'))),
        });
      }),
  );
});
afterEach(() => {
  queryClient.clear();
  jest.useRealTimers();
});

const renderBills = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <Bill />
    </QueryClientProvider>,
  );

/** Presses a button, after a delay, because buttons ignore a second press within half a second. */
const press = (label: string) => {
  act(() => jest.advanceTimersByTime(600));
  fireEvent.press(screen.getByText(label));
};

test('a new filter and leaving the screen cancel the request, and a late response is ignored', async () => {
  const { unmount } = renderBills();
  press('Received');
  const [all, income] = requests as [PendingRequest, PendingRequest];
  expect(all.signal.aborted).toBe(true);
  expect(income.direction).toBe('income');
  await income.respond(['wages']);
  await all.respond(['rent']);
  expect(screen.queryByText('rent')).toBeNull();
  screen.getByText('wages');
  screen.getByText('+1,200');
  screen.getByText('2026.01.05 09:07');
  press('Spent');
  expect(screen.queryByText('wages')).toBeNull();
  unmount();
  expect(requests.at(-1)!.signal.aborted).toBe(true);
});

test('if a further page fails, the loaded bills stay, and the page can be loaded again', async () => {
  renderBills();
  await requests[0]!.respond(['first'], 'second page');
  press('Load more');
  expect(requests[1]).toMatchObject({ loadMoreKey: 'second page' });
  await requests[1]!.respond(['free'], 'third page');
  screen.getByText('first');
  screen.getByText('-0');

  press('Load more');
  await requests[2]!.fail();
  screen.getByText('first');
  expect(jest.mocked(toast.error).mock.calls.map(([text]) => text)).toEqual([
    'Bills could not be loaded',
  ]);
  press('Load more');
  expect(requests[3]).toMatchObject({ loadMoreKey: 'third page' });
  await requests[3]!.respond(['last']);
  screen.getByText('first');
  screen.getByText('last');
});

test('if the first page fails, the user can try again', async () => {
  renderBills();
  await requests[0]!.fail();
  screen.getByText('Bills could not be loaded');
  press('Try again');
  expect(requests[1]!.loadMoreKey).toBeUndefined();
  await requests[1]!.respond(['first']);
  screen.getByText('first');
});
