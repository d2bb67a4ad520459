import { toast } from '@/platform/toast';
import { apiClient } from '../api';
import { noteShown } from '../api/tellOnce';
import { abortSession } from '../events';
import { queryClient, queryKeys } from '../query';
import { chargePopupAtom, store } from '../state';
import { hasAtLeast, hasMoreThan, isInsufficientBalanceError, tellInsufficientBalance } from '.';

const get = jest.spyOn(apiClient, 'get');

beforeEach(() => {
  queryClient.clear();
  queryClient.setDefaultOptions({ queries: { retry: false } });
  store.set(chargePopupAtom, false);
  jest.mocked(toast.error).mockClear();
});
afterAll(() => queryClient.clear());

test.each([
  [6, true, true],
  [5, false, true],
  [4, false, false],
])('a balance of %i: more than 5 is %s, at least 5 is %s', async (balance, isMore, isAtLeast) => {
  get.mockResolvedValue({ asset: { balance } });
  expect(await hasMoreThan(5)).toBe(isMore);
  expect(await hasAtLeast(5)).toBe(isAtLeast);
  expect(toast.error).toHaveBeenCalledTimes([isMore, isAtLeast].filter((is) => !is).length);
  expect(store.get(chargePopupAtom)).toBe(!isMore);
});

test('Pirra that has come from elsewhere counts at once', async () => {
  const queryKey = [queryKeys.assets];
  queryClient.setQueryData(queryKey, { asset: { balance: 0 } });
  get.mockResolvedValue({ asset: { balance: 9 } });
  expect(await hasAtLeast(5)).toBe(true);
  expect(toast.error).not.toHaveBeenCalled();

  // Messages go by what is known, so that the next try has to know it.
  queryClient.setQueryData(queryKey, { asset: { balance: 0 } });
  tellInsufficientBalance();
  await new Promise(process.nextTick);
  expect(queryClient.getQueryData(queryKey)).toEqual({ asset: { balance: 9 } });
});

test('a refusal that the server has put into words is not told twice', () => {
  const refusal = new Error('InsufficientBalance');
  noteShown(refusal, 'Not enough Pirra');
  tellInsufficientBalance(refusal);
  expect(toast.error).not.toHaveBeenCalled();
  expect(store.get(chargePopupAtom)).toBe(true);
});

test('nothing is refused while nobody knows the balance', async () => {
  get.mockRejectedValue(new Error('Network Error'));
  expect(await hasAtLeast(5)).toBe(true);
  expect(toast.error).not.toHaveBeenCalled();
});

test('whoever signs out meanwhile has nothing paid from the next balance', async () => {
  get.mockImplementation(async () => {
    abortSession();
    return { asset: { balance: 9 } };
  });
  expect(await hasAtLeast(5)).toBe(false);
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
])('%j means that the balance does not suffice: %s', (failure, expected) => {
  expect(isInsufficientBalanceError(failure)).toBe(expected);
});
