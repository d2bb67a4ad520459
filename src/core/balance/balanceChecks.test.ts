import { toast } from '@/platform/toast';
import { apiClient } from '../api';
import { recordShownErrorText } from '../api/showErrorToast';
import { abortAllRunningTasksOfSession } from '../events';
import { queryClient, queryKeys } from '../query';
import { atomStore, chargePopupAtom } from '../state';
import { hasBalanceOrShowToast, isInsufficientBalanceError, showInsufficientBalance } from '.';

const get = jest.spyOn(apiClient, 'get');

beforeEach(() => {
  queryClient.clear();
  queryClient.setDefaultOptions({ queries: { retry: false } });
  atomStore.set(chargePopupAtom, false);
  jest.mocked(toast.error).mockClear();
});
afterAll(() => queryClient.clear());

test.each([
  [5, 5, true],
  [4, 5, false],
  [1, undefined, true],
  [0, undefined, false],
])('a balance of %i is enough for a price of %s: %s', async (balance, price, isEnough) => {
  get.mockResolvedValue({ asset: { balance } });
  expect(await hasBalanceOrShowToast(price)).toBe(isEnough);
  expect(toast.error).toHaveBeenCalledTimes(isEnough ? 0 : 1);
  expect(atomStore.get(chargePopupAtom)).toBe(!isEnough);
});

test('an outdated balance is fetched again before it counts as insufficient', async () => {
  const queryKey = [queryKeys.assets];
  queryClient.setQueryData(queryKey, { asset: { balance: 0 } });
  get.mockResolvedValue({ asset: { balance: 9 } });
  expect(await hasBalanceOrShowToast(5)).toBe(true);
  expect(toast.error).not.toHaveBeenCalled();

  // `showInsufficientBalance` must replace the cached balance, because the next check reads the
  // cache.
  queryClient.setQueryData(queryKey, { asset: { balance: 0 } });
  showInsufficientBalance();
  await new Promise(process.nextTick);
  expect(queryClient.getQueryData(queryKey)).toEqual({ asset: { balance: 9 } });
});

test('no second toast appears if the text of the server was shown', () => {
  const refusal = new Error('InsufficientBalance');
  recordShownErrorText(refusal, 'Not enough Pirra');
  showInsufficientBalance(refusal);
  expect(toast.error).not.toHaveBeenCalled();
  expect(atomStore.get(chargePopupAtom)).toBe(true);
});

test('an unknown balance counts as sufficient', async () => {
  get.mockRejectedValue(new Error('Network Error'));
  expect(await hasBalanceOrShowToast(5)).toBe(true);
  expect(toast.error).not.toHaveBeenCalled();
});

test('nothing is paid if the session ends during the check', async () => {
  get.mockImplementation(async () => {
    abortAllRunningTasksOfSession();
    return { asset: { balance: 9 } };
  });
  expect(await hasBalanceOrShowToast(5)).toBe(false);
  expect(toast.error).not.toHaveBeenCalled();
});

test.each([
  ['InsufficientBalance', true],
  [{ response: { status: 402 } }, true],
  [{ error: { code: 1200 } }, true],
  [{ response: { status: 400, data: { data: { message: 'InsufficientBalance' } } } }, true],
  [
    { response: { status: 400, data: { code: 7, error: { code: 9, data: { code: 1200 } } } } },
    true,
  ],
  [{ response: { status: 400, data: { code: 1201 } } }, false],
  [null, false],
])('%j is an error about an insufficient balance: %s', (failure, expected) => {
  expect(isInsufficientBalanceError(failure)).toBe(expected);
});
