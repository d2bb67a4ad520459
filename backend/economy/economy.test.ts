import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend({ accessTokenSeconds: 60 * 24 * 3600 });
});
afterAll(() => backend.stop());

const DAY_MS = 24 * 60 * 60_000;
const FESTIVAL = '/v1/campaign/limitedCheckinCampaigns/mid-autumn-festival-2026/checkin';

interface Bill {
  title: string;
  amount: number;
}

/** Returns the user's balance and checks that it equals the sum of the bills. */
async function readAccount(client: TestClient) {
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  const bills: Bill[] = (await client.call('GET', '/v1/bills/list?limit=200')).body.items;
  const total = asset.balance + asset.timedBalance;
  expect(bills.reduce((sum, { amount }) => sum + amount, 0)).toBe(total);
  return { ...asset, total, bills };
}

it('pays newcomers 617 Pirra twice within seven check-ins, and everybody 80 after that', async () => {
  const client = await backend.signIn('newcomer@example.com');
  const paid: number[] = [];
  const checkInDays: string[] = [];
  for (let day = 0; day < 8; day += 1) {
    const before = (await client.call('GET', '/v1/campaign/checkin/today')).body;
    expect(before.checkin).toBeUndefined();
    checkInDays.push(before.estimate.activityType);
    const [first, second] = await Promise.all(
      [1, 2].map(() => client.call('POST', '/v1/campaign/checkin/', {})),
    );
    expect([first!.status, second!.status].sort()).toEqual([200, 400]);
    const { checkin } = [first!, second!].find(({ status }) => status === 200)!.body;
    paid.push(checkin.rewardPoints);
    expect((await client.call('GET', '/v1/campaign/checkin/today')).body.checkin).toBeDefined();
    backend.clock.ahead += DAY_MS;
  }
  expect(paid.slice(0, 7).reduce((sum, points) => sum + points, 0)).toBe(617 * 2);
  expect(paid[7]).toBe(80);
  expect(checkInDays).toEqual([...Array<string>(7).fill('NEW_USER'), 'DAILY']);
  expect((await readAccount(client)).total).toBe(1000 + 617 * 2 + 80);
});

it('spends expiring amounts first, and removes the rest when they expire', async () => {
  const client = await backend.signIn('festival@example.com');
  const { reward } = (await client.call('POST', FESTIVAL, {})).body;
  expect(reward.items).toEqual([{ type: 'pirra', amount: 20 }]);
  backend.clock.ahead += DAY_MS;
  await client.call('POST', FESTIVAL, {});
  backend.clock.ahead += DAY_MS;
  const last = (await client.call('POST', FESTIVAL, {})).body.reward.items;
  expect(last).toContainEqual({ type: 'chat_bubble', itemId: 'item-mid-autumn-festival' });

  const rich = await readAccount(client);
  expect(rich).toMatchObject({ balance: 1000, timedBalance: 150 });
  const end = new Date(rich.timedBalanceExpireAt);
  expect([end.getHours(), end.getMinutes()]).toEqual([0, 0]);

  await client.call('POST', '/v1/store/purchase', { productId: 'call-10' });
  expect(await readAccount(client)).toMatchObject({ balance: 1000, timedBalance: 70 });

  backend.clock.ahead += 20 * DAY_MS;
  const later = await readAccount(client);
  expect(later).toMatchObject({ balance: 1000, timedBalance: 0 });
  expect(later.timedBalanceExpireAt).toBeUndefined();
  expect(later.bills[0]).toMatchObject({ title: '限时余额过期', amount: -70 });
});

it('sells call minutes only if the balance is sufficient', async () => {
  const client = await backend.signIn('caller@example.com');
  const buy = (productId: string) => client.call('POST', '/v1/store/purchase', { productId });
  expect((await buy('call-60')).body.product).toMatchObject({ callMinutes: 60, price: 400 });
  const { callMinutesBalance, total } = await readAccount(client);
  expect([callMinutesBalance, total]).toEqual([60, 600]);
  expect(await buy('call-600')).toMatchObject({ status: 402, body: { code: 1200 } });
  expect((await readAccount(client)).total).toBe(600);
});

it('rewards both friends once for an invite code, and explains refusals', async () => {
  const [anna, ben, cleo] = await Promise.all(
    ['anna', 'ben', 'cleo'].map((name) => backend.signIn(`${name}-invites@example.com`)),
  );
  const getInviteCode = async (client: TestClient): Promise<string> =>
    (await client.call('GET', '/v1/campaign/invitation/code')).body.inviteCode.inviteCode;
  const bind = (client: TestClient, inviteCode: string) =>
    client.call('POST', '/v1/campaign/invitation/bind', { inviteCode });

  const code = await getInviteCode(anna!);
  expect(code).toMatch(/^[A-Z0-9]{6}$/);
  expect(await getInviteCode(anna!)).toBe(code);
  const replies = await Promise.all([1, 2].map(() => bind(ben!, code.toLowerCase())));
  expect(replies.map(({ status }) => status).sort()).toEqual([200, 400]);

  const refusals = [
    await bind(ben!, await getInviteCode(cleo!)),
    await bind(anna!, code),
    await bind(cleo!, 'NOBODY'),
  ];
  expect(refusals.map(({ status, body }) => [status, body.toast])).toEqual([
    [400, 'You have already used an invite code.'],
    [400, "This is your own code. Enter a friend's."],
    [400, 'Nobody has this invite code. Please check it.'],
  ]);
  const { stats } = (await anna!.call('GET', '/v1/campaign/invitation/stats')).body;
  expect(stats).toEqual({ totalInvited: 1, totalRewardPoints: 100 });
  const totals = await Promise.all([anna!, ben!, cleo!].map(readAccount));
  expect(totals.map(({ total }) => total)).toEqual([1100, 1100, 1000]);
});

it('issues one packet for one reply, even if the app repeats the request', async () => {
  const client = await backend.signIn('one-packet@example.com');
  const requestPacket = async (idempotencyKey: string) => {
    const packetRequest = { redPacketId: 'small-luck', senderId: 'noa', idempotencyKey };
    return (await client.call('POST', '/v1/campaign/redPacket/issue', packetRequest)).body;
  };
  const packet = await requestPacket('answer');
  expect(await requestPacket('answer')).toEqual(packet);
  expect((await requestPacket('next answer')).id).not.toBe(packet.id);
});

it('issues the fixed packet again until a chat contains it', async () => {
  const client = await backend.signIn('lost-packet@example.com');
  const packetRequest = { redPacketId: 'first-chats', senderId: 'noa' };
  const requestPacket = () => client.call('POST', '/v1/campaign/redPacket/issue', packetRequest);
  const claim = (recordId: string) =>
    client.call('POST', '/v1/campaign/redPacket/claim', { recordId });
  const { id } = (await requestPacket()).body;
  // Simulate a lost response: the app repeats the request two days later, when the packet has
  // expired.
  backend.clock.ahead += 2 * DAY_MS;
  const { body: packet } = await requestPacket();
  expect(packet.id).toBe(id);

  const chats = await client.call('POST', '/v1/chat/sync/conversations/batch-import', {});
  const { cid, botId } = chats.body.results[0];
  const sender = { senderId: botId, senderType: 'BOT', clientMessageTs: 1 };
  const content = { ...packet, type: 'red_packet', redPacketType: packet.type };
  const messages = [{ ...sender, clientMessageId: 'packet', content }];
  await client.call('POST', '/v1/chat/sync/messages/batch-import', { cid, messages });
  expect(await requestPacket()).toMatchObject({ status: 429, body: { code: 2603 } });
  expect((await claim(id)).status).toBe(200);
  await client.call('DELETE', '/v1/chat/messages/manage/batch', {
    cid,
    clientMessageIds: ['packet'],
  });
  expect((await requestPacket()).status).toBe(429);
  expect((await readAccount(client)).total).toBe(1066);
});
