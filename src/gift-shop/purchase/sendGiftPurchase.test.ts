import { apiClient } from '@/core/api';
import { invalidateSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { giftCartAtom, giftParamsAtom, setContacts, store } from '@/core/state';
import { toast } from '@/platform/toast';
import { sendGiftPurchase, type GiftPurchase } from './sendGiftPurchase';

jest.mock('expo-router', () => ({ usePathname: () => '/' }));
const post = jest.spyOn(apiClient, 'post');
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
  post.mockResolvedValue({ orderId: 'o1', gifts });
  expect(await sendGiftPurchase(purchase)).toBe(true);
  const message = 'May all the beauty in the world be yours~';
  expect(post.mock.lastCall![1]).toMatchObject({ botId: 'b', cid: 'c', message });
  const handedOver = store.get(giftParamsAtom);
  expect(handedOver).toMatchObject({ contactId: 'noa', orderId: 'o1', message });
  expect(handedOver!.items.map((item) => item.cabinetEntryId)).toEqual(places);
  expect(handedOver!.items.every(({ quantity }) => quantity === 1)).toBe(true);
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

test('an order without an id was none, and everything stays for another try', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  post.mockResolvedValue({ gifts: entries('e1') });
  expect(await sendGiftPurchase(purchase)).toBe(false);
  expect(jest.mocked(toast.error).mock.lastCall![0]).toBe('Gift not sent. Please try again later.');
  expect(store.get(giftParamsAtom)).toBeNull();
  expect(store.get(giftCartAtom).get('1')).toBe(3);
});

test('the next account does not find the gifts of the last one', async () => {
  post.mockImplementation(async () => {
    invalidateSessionGeneration();
    return { orderId: 'o1', gifts: [] };
  });
  await sendGiftPurchase(purchase);
  expect(store.get(giftParamsAtom)).toBeNull();
  expect(
    [onSuccess, toast.success, toast.error].flatMap((fn) => jest.mocked(fn).mock.calls),
  ).toEqual([]);
});
