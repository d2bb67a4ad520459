import { AxiosError, type AxiosResponse } from 'axios';
import { apiClient } from '@/core/api';
import { AbortedError, abortSession } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import {
  giftCartAtom,
  giftParamsAtom,
  resetAll,
  setContacts,
  STORAGE_KEYS,
  store,
  SyncStorage,
} from '@/core/state';
import { toast } from '@/platform/toast';
import { addGiftToCart, emptyGiftCart } from '../cart/addGiftToCart';
import type { GiftOrder } from '../catalogue/giftApi';
import { readNotedOrders } from './notedOrders';
import { sendGiftPurchase, type GiftPurchase } from './sendGiftPurchase';

jest.mock('expo-router', () => ({ usePathname: () => '/' }));
const post = jest.spyOn(apiClient, 'post');
const get = jest.spyOn(apiClient, 'get').mockResolvedValue({});
const onBeforeSend = jest.fn();
const onSuccess = jest.fn();

const purchase: GiftPurchase = {
  contactId: 'noa',
  items: [{ productId: '1', quantity: 3 }],
  giftParamsItems: [{ id: '1', name: 'Heart', code: 'love_heart', quantity: 3, price: 10 }],
  message: '  ',
  totalPrice: 30,
  onBeforeSend,
  onSuccess,
};

const setBalance = (balance: number) =>
  queryClient.setQueryData([queryKeys.assets], { asset: { balance } });

beforeEach(async () => {
  await i18n.changeLanguage('en');
  jest.clearAllMocks();
  localStorage.clear();
  setContacts(() => [{ id: 'noa', name: 'Noa', serverId: 'b', cid: 'c' }]);
  setBalance(30);
  store.set(giftParamsAtom, null);
  store.set(giftCartAtom, new Map([['1', 3]]));
});
afterAll(() => queryClient.clear());

const entries = (...ids: string[]) =>
  ids.map((cabinetEntryId) => ({ productCode: 'love_heart', cabinetEntryId }));

test.each([
  ['as many places as gifts', entries('e1', 'e2', 'e3'), ['e1', 'e2', 'e3']],
  ['one place for all', entries('e1'), ['e1', 'e1', 'e1']],
  ['no places', undefined, [undefined, undefined, undefined]],
])('hands over what was paid, with %s', async (_, gifts, places) => {
  post.mockImplementation(async (_path, order) => {
    // From here on the page may close at any time.
    expect(await readNotedOrders()).toMatchObject([{ key: (order as GiftOrder).idempotencyKey }]);
    return { orderId: 'o1', gifts };
  });
  expect(await sendGiftPurchase(purchase)).toBe(true);
  const message = 'May all the beauty in the world be yours~';
  expect(post.mock.lastCall![1]).toMatchObject({ botId: 'b', cid: 'c', message });
  const handedOver = store.get(giftParamsAtom);
  expect(handedOver).toMatchObject([{ contactId: 'noa', orderId: 'o1', message }]);
  expect(handedOver![0]!.items.map((item) => item.cabinetEntryId)).toEqual(places);
  expect(handedOver![0]!.items.every(({ quantity }) => quantity === 1)).toBe(true);
  expect(store.get(giftCartAtom).size).toBe(0);
  expect(onSuccess).toHaveBeenCalledTimes(1);
});

test('what goes wrong after the payment does not make it a failure', async () => {
  post.mockResolvedValue({ orderId: 'o1', gifts: entries('e1') });
  onSuccess.mockImplementationOnce(() => {
    throw new Error('no way back');
  });
  jest.spyOn(console, 'error').mockImplementation();
  expect(await sendGiftPurchase(purchase)).toBe(true);
  expect(toast.error).not.toHaveBeenCalled();
});

test.each<[string, () => void, string]>([
  [
    'a role that has blocked the user',
    () => setContacts(() => [{ id: 'noa', name: 'Noa', serverId: 'b', cid: 'c', blocked: true }]),
    "This character has blocked you, so you can't send them gifts right now",
  ],
  ['a balance that is one short', () => setBalance(29), 'Not enough Pirra'],
])('asks the server nothing for %s', async (_, prepare, words) => {
  prepare();
  expect(await sendGiftPurchase(purchase)).toBe(false);
  expect(jest.mocked(toast.error).mock.calls.map(([text]) => text)).toEqual([words]);
  expect([post.mock.calls, onBeforeSend.mock.calls]).toEqual([[], []]);
});

test.each<[string, () => void, [string, number][]]>([
  ['more is put in', () => addGiftToCart('1', 2), [['1', 2]]],
  ['another shop fills it', () => [emptyGiftCart(), addGiftToCart('1')], [['1', 1]]],
  ['some are taken out', () => addGiftToCart('1', -1), []],
])('a paid cart loses what was bought, also when %s meanwhile', async (_, change, left) => {
  post.mockImplementation(async () => {
    change();
    return { orderId: 'o1' };
  });
  await sendGiftPurchase(purchase);
  expect([...store.get(giftCartAtom)]).toEqual(left);
});

const lost = new AxiosError('Network Error', AxiosError.ERR_NETWORK);
const refusal = (status: number, message?: string) => {
  const response = { status, data: { message } } as AxiosResponse;
  return new AxiosError('Refused', undefined, undefined, undefined, response);
};
const sold = { orderId: 'o1', gifts: entries('e1') };
const FAILED = 'Gift not sent. Please try again later.';
const LIMIT = "You've reached this week's limit for this gift~";
const UNCLEAR = 'No answer came back. Check your balance before you buy again.';

test.each<[string, AxiosError[], string]>([
  ['a refusal', [refusal(400)], FAILED],
  ['a week that allows no more', [refusal(429, 'WeeklyLimitReached')], LIMIT],
  ['a gateway that gave up twice', [refusal(504), refusal(504)], UNCLEAR],
  ['a lost answer, and an order still under way', [lost, refusal(409)], UNCLEAR],
  ['no answer at all', [lost, lost], UNCLEAR],
])('after %s all is read again, and the words fit', async (_, failures, words) => {
  queryClient.setQueryData([queryKeys.giftList], []);
  jest.spyOn(console, 'error').mockImplementation();
  post.mockReset();
  failures.forEach((failure) => post.mockRejectedValueOnce(failure));
  expect(await sendGiftPurchase(purchase)).toBe(false);
  expect(post).toHaveBeenCalledTimes(failures.length);
  expect(await readNotedOrders()).toHaveLength(words === UNCLEAR ? 1 : 0);
  expect(jest.mocked(toast.error).mock.calls.map(([text]) => text)).toEqual([words]);
  for (const key of [queryKeys.assets, queryKeys.giftList]) {
    expect(queryClient.getQueryState([key])?.isInvalidated).toBe(true);
  }
});

test.each<[string, () => void]>([
  [
    'a server in trouble',
    () => post.mockRejectedValueOnce(refusal(503)).mockResolvedValueOnce(sold),
  ],
  [
    'two lost answers',
    () => {
      post.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
      get.mockImplementationOnce(async () => {
        const { idempotencyKey } = post.mock.lastCall![1] as GiftOrder;
        const entry = { id: 'e1', orderId: 'o1', productCode: 'love_heart', giftedAt: Date.now() };
        return { entries: [{ ...entry, idempotencyKey }] };
      });
    },
  ],
])('%s does not keep the gifts from their chat, nor sell them twice', async (_, prepare) => {
  post.mockReset();
  prepare();
  expect(await sendGiftPurchase(purchase)).toBe(true);
  const keys = post.mock.calls.map(([, order]) => (order as GiftOrder).idempotencyKey);
  expect(keys).toEqual([keys[0], keys[0]]);
  expect(store.get(giftParamsAtom)).toMatchObject([{ orderId: 'o1' }]);
  expect(toast.error).not.toHaveBeenCalled();
});

test.each<[string, () => Promise<unknown>]>([
  ['is read', async () => ({ orderId: 'o1', gifts: [] })],
  ['reaches nobody', () => Promise.reject(new AbortedError())],
])('a session that ends before the answer %s leaves the gifts to its next one', async (_, end) => {
  post.mockReset().mockImplementation(async () => {
    abortSession();
    resetAll();
    return end();
  });
  await sendGiftPurchase(purchase);
  expect(post).toHaveBeenCalledTimes(1);
  expect(await readNotedOrders()).toHaveLength(1);
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'somebody else');
  expect(await readNotedOrders()).toEqual([]);
  expect(store.get(giftParamsAtom)).toBeNull();
  expect(
    [onSuccess, toast.success, toast.error].flatMap((fn) => jest.mocked(fn).mock.calls),
  ).toEqual([]);
});
