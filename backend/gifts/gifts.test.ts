/*
 * Runs the gift endpoints over HTTP against one test backend that all tests share. Each test signs
 * in as a different user, so balances, orders and cabinets do not mix. The clock is shared too:
 * tests move it forward and do not set it back, so later tests start at the advanced time.
 */
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  // Thirty days outlasts the seven days by which the weekly limit test moves the clock.
  backend = await startTestBackend({ accessTokenSeconds: 30 * 24 * 3600 });
});
afterAll(() => backend.stop());

const day = 24 * 60 * 60_000;

/**
 * Imports the user's roles and returns helpers bound to the first one. `other` is the second
 * imported role, whose chat does not match the `botId` that the helpers send.
 */
async function openShop(client: TestClient) {
  const { body } = await client.call('POST', '/v1/chat/sync/conversations/batch-import', {});
  const [{ botId, cid }, other] = body.results;
  const place = `botId=${botId}&cid=${cid}&currency=CNY`;
  let orders = 0;
  return {
    other,
    // Each call takes a new idempotency key, so two calls are two orders unless `changes` replaces
    // the key. `changes` is spread last and therefore wins over the defaults.
    order: (items: object[], changes = {}) =>
      client.call('POST', '/v1/gift/checkout/', {
        ...{ botId, cid, currency: 'CNY', idempotencyKey: `order-${++orders}` },
        ...{ items, ...changes },
      }),
    products: async () => (await client.call('GET', `/v1/gift/products/?${place}`)).body.products,
    cabinet: async (page = '') =>
      (await client.call('GET', `/v1/gift/cabinet/?${place}${page}`)).body,
    balance: async () => (await client.call('GET', '/v1/assets/detail')).body.asset.balance,
    bills: async () => (await client.call('GET', '/v1/bills/list')).body.items,
  };
}

const createHeartItem = (quantity: number) => ({ productId: 'gift-love_heart', quantity });

it('charges an order once, even if it arrives several times, and lists it as a bill', async () => {
  const shop = await openShop(await backend.signIn('anna@example.com'));
  const order = () =>
    shop.order([createHeartItem(2), { productId: 'gift-mooncake', quantity: 1 }], {
      idempotencyKey: 'one',
    });
  // Two copies are sent at the same time and a third after both have finished, which covers
  // overlapping as well as late repeats.
  const replies = await Promise.all([order(), order()]);
  replies.push(await order());
  // Identical replies collapse to one entry in the set, so size 1 means that all three match.
  expect(new Set(replies.map(({ body }) => JSON.stringify(body))).size).toBe(1);
  expect(replies[0]!.body.gifts.map((gift: { productCode: string }) => gift.productCode)).toEqual([
    'love_heart',
    'love_heart',
    'mooncake',
  ]);
  // 1000 - 20 - 88 leaves 892. A second charge would leave 784.
  expect(await shop.balance()).toBe(1000 - 2 * 10 - 88);
  expect((await shop.bills())[0]).toMatchObject({ title: '送礼物给 Noa', amount: -108 });
  const { entries } = await shop.cabinet();
  const { orderId } = replies[0]!.body;
  expect(entries).toHaveLength(3);
  // The app needs this key to find its order if the response was lost.
  expect(entries[0]).toMatchObject({ orderId, idempotencyKey: 'one' });
});

it('charges nothing for an order that it refuses', async () => {
  const shop = await openShop(await backend.signIn('ben@example.com'));
  const villaDeed = { productId: 'gift-villa_property_certificate', quantity: 1 };
  const named = { ...villaDeed, extraFields: { coOwnerName: 'Ben' } };
  // Each row holds the items, the expected status and optional changes to the order body. The 402
  // order costs 10 + 5200, more than the balance of 1000. Three rings at 520 also exceed it, yet
  // give 429 because the weekly limit is checked before the charge.
  const refusals: [object[], number, object?][] = [
    [[createHeartItem(0)], 400],
    [[createHeartItem(1.5)], 400],
    [[{ productId: 'gift-moon', quantity: 1 }], 400],
    [[createHeartItem(1), villaDeed], 400],
    [[{ ...villaDeed, extraFields: { coOwnerName: ' ' } }], 400],
    [[{ ...villaDeed, extraFields: { coOwnerName: 'B'.repeat(21) } }], 400],
    [[createHeartItem(1), named], 402],
    [[{ productId: 'gift-oath_ring', quantity: 3 }], 429],
    [[createHeartItem(1)], 404, { cid: shop.other.cid }],
  ];
  for (const [items, status, changes] of refusals) {
    // The items are part of the comparison so that a failure shows which order caused it.
    expect([items, (await shop.order(items, changes)).status]).toEqual([items, status]);
  }
  expect(await shop.balance()).toBe(1000);
  expect((await shop.cabinet()).entries).toEqual([]);
});

it('limits how often some gifts can be bought in a week', async () => {
  const shop = await openShop(await backend.signIn('cleo@example.com'));
  const getRemaining = async (code: string) =>
    (await shop.products()).find((product: { code: string }) => product.code === code)
      .purchasableQuantity;
  expect([await getRemaining('oath_ring'), await getRemaining('love_heart')]).toEqual([
    2,
    undefined,
  ]);
  expect((await shop.order([{ productId: 'gift-oath_ring', quantity: 1 }])).status).toBe(200);
  expect(await getRemaining('oath_ring')).toBe(1);
  // Seven days later is in the next calendar week, whichever weekday the test runs on.
  backend.clock.ahead += 7 * day;
  expect(await getRemaining('oath_ring')).toBe(2);
});

it("returns the cabinet in pages, and adds the role's voice message after a delay", async () => {
  const shop = await openShop(await backend.signIn('dora@example.com'));
  // 45 hearts cost 450, which the starting balance covers, and need two pages at a limit of 40.
  await shop.order([createHeartItem(45)]);
  const first = await shop.cabinet('&limit=40');
  expect(first.entries[0]).toMatchObject({ voiceStatus: 'pending', productCode: 'love_heart' });
  const last = await shop.cabinet(`&limit=40&loadMoreKey=${first.nextLoadMoreKey}`);
  // `toEqual` fails on an extra defined property, so this also checks that the last page has no
  // `nextLoadMoreKey`.
  expect(last).toEqual({ entries: expect.objectContaining({ length: 5 }) });
  const ids = [...first.entries, ...last.entries].map(({ id }) => Number(id));
  // `toSorted` returns a copy. Sorting in place would compare the array with itself.
  expect(ids).toEqual(ids.toSorted((a, b) => b - a));

  // Exactly the delay is enough, because a gift is held back only while its time plus the delay is
  // later than now.
  backend.clock.ahead += 10_000;
  const [heard] = (await shop.cabinet('&limit=1')).entries;
  expect(heard.voiceStatus).toBe('ready');
  expect(heard.heartVoiceAudio.audioDuration).toBeGreaterThan(1);
  expect((await fetch(heard.heartVoiceAudio.audioUrl)).headers.get('content-type')).toBe(
    'audio/wav',
  );
});
