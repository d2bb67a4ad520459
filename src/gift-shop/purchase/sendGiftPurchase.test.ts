import { AxiosError, type AxiosResponse } from 'axios';
import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession, AbortedError } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import {
  atomStore,
  giftCartAtom,
  giftParamsAtom,
  resetAll,
  setContacts,
  STORAGE_KEYS,
  SyncStorage,
} from '@/core/state';
import { toast } from '@/platform/toast';
import { addGiftToCart, clearGiftCart } from '../cart/addGiftToCart';
import { readPendingGiftOrders } from './pendingOrders';
import type { GiftOrder } from './sendGift';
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
  atomStore.set(giftParamsAtom, null);
  atomStore.set(giftCartAtom, new Map([['1', 3]]));
});
afterAll(() => queryClient.clear());

const entries = (...ids: string[]) =>
  ids.map((cabinetEntryId) => ({ productCode: 'love_heart', cabinetEntryId }));

test.each([
  ['one cabinet entry for each gift', entries('e1', 'e2', 'e3'), ['e1', 'e2', 'e3']],
  ['one cabinet entry for all gifts', entries('e1'), ['e1', 'e1', 'e1']],
  ['no cabinet entries', undefined, [undefined, undefined, undefined]],
])(
  'passes the paid gifts to the chat if the response has %s',
  async (_, gifts, expectedEntryIds) => {
    post.mockImplementation(async (_path, order) => {
      // The app may crash or be closed at any time after this point, so the order must be stored by
      // now.
      expect(await readPendingGiftOrders()).toMatchObject([
        { key: (order as GiftOrder).idempotencyKey },
      ]);
      return { orderId: 'o1', gifts };
    });
    expect(await sendGiftPurchase(purchase)).toBe(true);
    const message = 'May all the beauty in the world be yours~';
    expect(post.mock.lastCall![1]).toMatchObject({ botId: 'b', cid: 'c', message });
    const passedGifts = atomStore.get(giftParamsAtom);
    expect(passedGifts).toMatchObject([{ contactId: 'noa', orderId: 'o1', message }]);
    expect(passedGifts![0]!.items.map((item) => item.cabinetEntryId)).toEqual(expectedEntryIds);
    expect(passedGifts![0]!.items.every(({ quantity }) => quantity === 1)).toBe(true);
    expect(atomStore.get(giftCartAtom).size).toBe(0);
    expect(onSuccess).toHaveBeenCalledTimes(1);
  },
);

test('an error after the payment does not make the purchase a failure', async () => {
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
    'the role has blocked the user',
    () => setContacts(() => [{ id: 'noa', name: 'Noa', serverId: 'b', cid: 'c', blocked: true }]),
    "This character has blocked you, so you can't send them gifts right now",
  ],
  ['the balance is too low', () => setBalance(29), 'Not enough Pirra'],
])('sends no order if %s', async (_, prepare, words) => {
  prepare();
  expect(await sendGiftPurchase(purchase)).toBe(false);
  expect(jest.mocked(toast.error).mock.calls.map(([text]) => text)).toEqual([words]);
  expect([post.mock.calls, onBeforeSend.mock.calls]).toEqual([[], []]);
});

test.each<[string, () => void, [string, number][]]>([
  ['more units are added', () => addGiftToCart('1', 2), [['1', 2]]],
  ['the cart is filled for another role', () => [clearGiftCart(), addGiftToCart('1')], [['1', 1]]],
  ['some units are removed', () => addGiftToCart('1', -1), []],
])(
  'exactly the bought gifts leave the cart, even if %s during the payment',
  async (_, change, left) => {
    post.mockImplementation(async () => {
      change();
      return { orderId: 'o1' };
    });
    await sendGiftPurchase(purchase);
    expect([...atomStore.get(giftCartAtom)]).toEqual(left);
  },
);

const lostResponse = new AxiosError('Network Error', AxiosError.ERR_NETWORK);
const createRejection = (status: number, message?: string) => {
  const response = { status, data: { message } } as AxiosResponse;
  return new AxiosError('Refused', undefined, undefined, undefined, response);
};
const paidOrder = { orderId: 'o1', gifts: entries('e1') };
const FAILED = 'Gift not sent. Please try again later.';
const LIMIT = "You've reached this week's limit for this gift~";
const UNCLEAR = 'No answer came back. Check your balance before you buy again.';

test.each<[string, AxiosError[], string]>([
  ['a rejection', [createRejection(400)], FAILED],
  ['a rejection because of the weekly limit', [createRejection(429, 'WeeklyLimitReached')], LIMIT],
  ['two gateway timeouts', [createRejection(504), createRejection(504)], UNCLEAR],
  [
    'a lost response and an order that is still in progress',
    [lostResponse, createRejection(409)],
    UNCLEAR,
  ],
  ['two lost responses', [lostResponse, lostResponse], UNCLEAR],
])(
  'after %s, the right error is shown and the data is fetched again',
  async (_, failures, words) => {
    queryClient.setQueryData([queryKeys.giftList], []);
    jest.spyOn(console, 'error').mockImplementation();
    post.mockReset();
    failures.forEach((failure) => post.mockRejectedValueOnce(failure));
    expect(await sendGiftPurchase(purchase)).toBe(false);
    expect(post).toHaveBeenCalledTimes(failures.length);
    expect(await readPendingGiftOrders()).toHaveLength(words === UNCLEAR ? 1 : 0);
    expect(jest.mocked(toast.error).mock.calls.map(([text]) => text)).toEqual([words]);
    for (const key of [queryKeys.assets, queryKeys.giftList]) {
      expect(queryClient.getQueryState([key])?.isInvalidated).toBe(true);
    }
  },
);

test.each<[string, () => void]>([
  [
    'a server error',
    () => post.mockRejectedValueOnce(createRejection(503)).mockResolvedValueOnce(paidOrder),
  ],
  [
    'two lost responses for a paid order',
    () => {
      post.mockRejectedValueOnce(lostResponse).mockRejectedValueOnce(lostResponse);
      get.mockImplementationOnce(async () => {
        const { idempotencyKey } = post.mock.lastCall![1] as GiftOrder;
        const entry = { id: 'e1', orderId: 'o1', productCode: 'love_heart', giftedAt: Date.now() };
        return { entries: [{ ...entry, idempotencyKey }] };
      });
    },
  ],
])('after %s, the gifts reach the chat and are paid once', async (_, prepare) => {
  post.mockReset();
  prepare();
  expect(await sendGiftPurchase(purchase)).toBe(true);
  const keys = post.mock.calls.map(([, order]) => (order as GiftOrder).idempotencyKey);
  expect(keys).toEqual([keys[0], keys[0]]);
  expect(atomStore.get(giftParamsAtom)).toMatchObject([{ orderId: 'o1' }]);
  expect(toast.error).not.toHaveBeenCalled();
});

test.each<[string, () => Promise<unknown>]>([
  ['arrives', async () => ({ orderId: 'o1', gifts: [] })],
  ['is lost', () => Promise.reject(new AbortedError())],
])(
  'if the session ends before the response %s, the order stays stored for the next session',
  async (_, end) => {
    post.mockReset().mockImplementation(async () => {
      abortAllRunningTasksOfSession();
      resetAll();
      return end();
    });
    await sendGiftPurchase(purchase);
    expect(post).toHaveBeenCalledTimes(1);
    expect(await readPendingGiftOrders()).toHaveLength(1);
    SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'somebody else');
    expect(await readPendingGiftOrders()).toEqual([]);
    expect(atomStore.get(giftParamsAtom)).toBeNull();
    expect(
      [onSuccess, toast.success, toast.error].flatMap((fn) => jest.mocked(fn).mock.calls),
    ).toEqual([]);
  },
);
