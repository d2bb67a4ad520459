import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { getBillsList, type BillsQuery } from '@/core/balance';
import { Bill } from './Bill';

jest.mock('@/core/balance', () => ({
  ...jest.requireActual('@/core/balance'),
  getBillsList: jest.fn(),
}));
jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() } }));
jest.mock('expo-router', () => ({ router: {}, usePathname: () => '/more/bill' }));

interface Request extends BillsQuery {
  signal: AbortSignal;
  answer: (titles: string[], loadMoreKey?: string) => Promise<void>;
  fail: () => Promise<void>;
}
let requests: Request[];

beforeEach(() => {
  jest.useFakeTimers();
  requests = [];
  jest.mocked(getBillsList).mockImplementation(
    (query, signal) =>
      new Promise((resolve, reject) => {
        const createdAt = new Date(2026, 0, 5, 9, 7);
        const toBill = (title: string) => ({
          ...{ id: title, title, createdAt, updatedAt: createdAt },
          amount: title === 'nothing' ? 0 : 1200,
        });
        requests.push({
          ...query,
          signal: signal!,
          answer: (titles, loadMoreKey) =>
            act(async () =>
              resolve({ items: titles.map(toBill), hasMore: !!loadMoreKey, loadMoreKey }),
            ),
          fail: () => act(async () => reject(new Error('down'))),
        });
      }),
  );
});
afterEach(() => jest.useRealTimers());

/** Buttons take one press in half a second. */
const press = (label: string) => {
  act(() => jest.advanceTimersByTime(600));
  fireEvent.press(screen.getByText(label));
};

test('only the newest request writes the list, and leaving ends it', async () => {
  const { unmount } = render(<Bill />);
  press('Received');
  const [all, income] = requests as [Request, Request];
  expect(all.signal.aborted).toBe(true);
  expect(income.direction).toBe('income');
  await income.answer(['wages']);
  await all.answer(['rent']);
  expect(screen.queryByText('rent')).toBeNull();
  screen.getByText('wages');
  screen.getByText('+1,200');
  screen.getByText('2026.01.05 09:07');
  press('Spent');
  unmount();
  expect(requests.at(-1)!.signal.aborted).toBe(true);
});

test('further pages follow the first, and a failure takes the place of all', async () => {
  render(<Bill />);
  await requests[0]!.answer(['first'], 'key');
  press('Load more');
  expect(requests[1]).toMatchObject({ loadMoreKey: 'key' });
  await requests[1]!.answer(['nothing'], 'next');
  screen.getByText('first');
  screen.getByText('-0');
  press('Load more');
  await requests[2]!.fail();
  screen.getByText('Bills could not be loaded');
  expect(screen.queryByText('first')).toBeNull();
  press('Try again');
  expect(requests[3]!.loadMoreKey).toBeUndefined();
  await requests[3]!.answer(['first']);
  screen.getByText('first');
});
