import { apiClient } from '@/core/api';
import { getUserId } from '@/core/profile';
import { atomStore, giftParamsAtom, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { MessageRepository, queueSendMessage } from '@/store';
import { createUserTextMessage, signInTestUser } from '@/store/sync/testing';
import {
  createPendingOrder,
  type PendingGiftOrder,
  storePendingOrder,
  readPendingGiftOrders,
} from './pendingOrders';
import { recoverPendingGiftOrders } from './recoverPendingGiftOrders';

let mockQueueRestore = Promise.resolve();
jest.mock('@/store/sync/waitUntilOfflineQueueIsRestored', () => ({
  waitUntilOfflineQueueIsRestored: () => mockQueueRestore,
}));

/** The gifts in the role's cabinet on the mocked server, newest first. */
let cabinet: object[];
/** The messages on the mocked server, newest first. */
let serverMessages: object[];
let order: PendingGiftOrder;

const entry = (id: string, changes = {}) => ({
  ...{ id, orderId: 'o1', idempotencyKey: order.key, productCode: 'love_heart' },
  ...{ giftedAt: Date.now(), ...changes },
});
const giftMessage = createUserTextMessage('m1', { content: '{"type":"gift","orderId":"o1"}' });

beforeEach(async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  localStorage.clear();
  await signInTestUser();
  atomStore.set(giftParamsAtom, null);
  serverMessages = [];
  jest.spyOn(apiClient, 'get').mockImplementation(async (path, query) => {
    if (path.endsWith('/actions')) {
      const { loadMoreKey, limit } = query as { loadMoreKey: string; limit: number };
      const end = Number(loadMoreKey) + limit;
      const messages = serverMessages.slice(end - limit, end);
      return { messages, hasMore: end < serverMessages.length, loadMoreKey: String(end) };
    }
    if (path !== '/v1/gift/cabinet/') return {};
    // Return only two gifts per page, so that the gifts of the order are on several pages.
    const { loadMoreKey } = query as { loadMoreKey?: string };
    const end = Number(loadMoreKey ?? 0) + 2;
    const nextLoadMoreKey = end < cabinet.length ? String(end) : undefined;
    return { entries: cabinet.slice(end - 2, end), nextLoadMoreKey };
  });
  // Simulate an app that was closed before the response arrived: the order is stored, but its gifts
  // are not in the chat.
  order = createPendingOrder({
    contactId: 'chat',
    message: 'for you',
    gifts: [{ id: '1', name: 'Heart', code: 'love_heart', quantity: 3, price: 10 }],
  });
  await storePendingOrder(order);
  const other = { idempotencyKey: 'another', orderId: 'o2' };
  cabinet = [entry('e5', other), entry('e4'), entry('e3'), entry('e2'), entry('e1', other)];
});

test('paid gifts reach the chat once, and their order is deleted when they are stored', async () => {
  await Promise.all([recoverPendingGiftOrders(), recoverPendingGiftOrders()]);
  await recoverPendingGiftOrders();
  const passedGifts = atomStore.get(giftParamsAtom)!;
  expect(passedGifts).toMatchObject([{ contactId: 'chat', orderId: 'o1', message: 'for you' }]);
  expect(passedGifts[0]!.items.map(({ cabinetEntryId }) => cabinetEntryId)).toEqual([
    'e2',
    'e3',
    'e4',
  ]);
  expect(await readPendingGiftOrders()).toHaveLength(1);
  passedGifts[0]!.onStored!();
  expect(await readPendingGiftOrders()).toEqual([]);
});

test('the user sees no error if the server fails during the recovery in the background', async () => {
  jest.mocked(apiClient.get).mockRestore();
  const showError = jest.spyOn(toast, 'error');
  const calls = mockApi({ 'GET /v1/gift/cabinet/': { status: 500, body: { message: 'Down' } } });
  await recoverPendingGiftOrders();
  expect(calls).toContain('GET /v1/gift/cabinet/');
  expect(showError).not.toHaveBeenCalled();
});

test('gifts are not posted again if a step after their handover to the chat fails', async () => {
  expectLogs('no toast');
  jest.spyOn(toast, 'success').mockImplementationOnce(() => {
    throw new Error('no toast');
  });
  await recoverPendingGiftOrders();
  expect(atomStore.get(giftParamsAtom)).toHaveLength(1);
  atomStore.set(giftParamsAtom, null);
  await recoverPendingGiftOrders();
  expect(atomStore.get(giftParamsAtom)).toBeNull();
});

test.each<[string, () => unknown, number]>([
  ['is already in the chat', () => MessageRepository.insert('chat', giftMessage), 0],
  ['is already in the chat on the server', () => serverMessages.push(giftMessage), 0],
  [
    'is followed by many other messages on the server',
    () => {
      const message = (_: unknown, index: number) => ({ clientMessageTs: Date.now() - index });
      serverMessages = [...Array.from({ length: 250 }, message), giftMessage];
    },
    0,
  ],
  ['waits in the offline queue', () => queueSendMessage('chat', giftMessage), 1],
  [
    'waits in an offline queue that is being restored after a crash',
    () => {
      mockQueueRestore = new Promise((resolve) => setTimeout(resolve, 50)).then(() =>
        queueSendMessage('chat', giftMessage),
      );
    },
    1,
  ],
  ['may still be carried out', () => (cabinet = cabinet.slice(4)), 1],
  ['never reached the server', () => storeOldOrder(), 0],
  ['belongs to another user', () => SyncStorage.setItem(STORAGE_KEYS.USER_ID, 'b'), 1],
  ['cannot be fetched', () => jest.mocked(apiClient.get).mockRejectedValue(new Error()), 1],
])('posts no gifts if the order %s', async (_, prepare, left) => {
  const userId = getUserId()!;
  await prepare();
  await recoverPendingGiftOrders();
  expect(atomStore.get(giftParamsAtom)).toBeNull();
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, userId);
  expect(await readPendingGiftOrders()).toHaveLength(left);
});

test('an invalid entry in the stored list does not affect the other orders', async () => {
  localStorage.setItem('gift_orders', JSON.stringify([null, order]));
  expect(await readPendingGiftOrders()).toEqual([order]);
});

async function storeOldOrder(): Promise<void> {
  cabinet = [];
  localStorage.removeItem('gift_orders');
  await storePendingOrder({ ...order, notedAt: order.notedAt - 2 * 60 * 60_000 });
}
