import { toast } from '@/platform/toast';
import { apiClient } from '../api';
import { recordShownErrorText } from '../api/showErrorToast';
import { abortAllRunningTasksOfSession } from '../events';
import { queryClient, queryKeys } from '../query';
import { atomStore, chargePopupAtom } from '../state';
import {
  ensureAffordableOrShowTopUp,
  ensureMinBalanceOrShowTopUp,
  isInsufficientBalanceError,
  showInsufficientBalance,
} from '.';

const get = jest.spyOn(apiClient, 'get');

beforeEach(() => {
  queryClient.clear();
  queryClient.setDefaultOptions({ queries: { retry: false } });
  atomStore.set(chargePopupAtom, false);
  jest.mocked(toast.error).mockClear();
});
afterAll(() => queryClient.clear());

test.each([
  [6, true, true],
  [5, false, true],
  [4, false, false],
])('a balance of %i: more than 5 is %s, at least 5 is %s', async (balance, isMore, isAtLeast) => {
  get.mockResolvedValue({ asset: { balance } });
  expect(await ensureMinBalanceOrShowTopUp(5)).toBe(isMore);
  expect(await ensureAffordableOrShowTopUp(5)).toBe(isAtLeast);
  expect(toast.error).toHaveBeenCalledTimes([isMore, isAtLeast].filter((is) => !is).length);
  expect(atomStore.get(chargePopupAtom)).toBe(!isMore);
});

test('an outdated balance is fetched again before it counts as insufficient', async () => {
  const queryKey = [queryKeys.assets];
  queryClient.setQueryData(queryKey, { asset: { balance: 0 } });
  get.mockResolvedValue({ asset: { balance: 9 } });
  expect(await ensureAffordableOrShowTopUp(5)).toBe(true);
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
  expect(await ensureAffordableOrShowTopUp(5)).toBe(true);
  expect(toast.error).not.toHaveBeenCalled();
});

test('nothing is paid if the session ends during the check', async () => {
  get.mockImplementation(async () => {
    abortAllRunningTasksOfSession();
    return { asset: { balance: 9 } };
  });
  expect(await ensureAffordableOrShowTopUp(5)).toBe(false);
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
