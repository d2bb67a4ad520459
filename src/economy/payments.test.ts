/** @jest-environment node */
import { createServer, type AddressInfo } from 'node:net';
import type * as reactModule from 'react';
import {
  startTestBackend,
  type TestBackend,
  type TestClient,
} from '../../backend/testing/testBackend';
import type * as checkoutModule from '@/gift-shop/shop/detail/useSingleGiftCheckout';
import type * as campaignModule from './campaign/useCampaignCheckin';
import type * as checkInModule from './check-in/useCheckIn';
import type * as invitationModule from './invitations/useInviteCodeSheet';
import type * as minutesModule from './wallet/call-minutes/useCallMinutesPurchase';

const mockResults: string[] = [];
jest.mock('@/platform/toast', () => ({
  toast: {
    loading: jest.fn(),
    dismiss: jest.fn(),
    success: () => mockResults.push('done'),
    error: () => mockResults.push('failed'),
  },
}));
jest.mock('@/platform/analytics', () => ({ analyticsClient: { track: jest.fn() } }));
jest.mock('expo-router', () => ({ usePathname: () => '/' }));
jest.mock('@/platform/ids', () => ({ createId: jest.requireActual('node:crypto').randomUUID }));
jest.mock('@/core/i18n/setWebPageLanguage', () => ({ setWebPageLanguage: () => undefined }));
jest.mock('@/platform/lazy-import', () => ({
  importCodeChunkWithRetry: (read: () => unknown) => read(),
}));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

// Allow more time than usual, because the tests simulate browser tabs, and each tab loads all
// modules again.
jest.setTimeout(30_000);

/*
 * These tests check that each confirmed payment is made exactly once, even if requests fail or a
 * button is pressed twice, and that the app then shows the correct balance. Each entry of
 * `payments` is a way to pay, and all entries go through the same tests.
 */

interface Payment {
  /** The path of the request that makes the payment. */
  path: string;
  /** The price in Pirra. Negative if the user receives Pirra. */
  price: number;
  /** Whether the user can make this payment only once. The server then rejects a second payment. */
  isOnce?: boolean;
  /**
   * The steps of a payment, as nested functions. The first loads the app's code as in a new browser
   * tab, the second prepares the payment, and the third pays.
   */
  load: (chatId: string) => () => () => Promise<void>;
  /** Returns how many times the user has received the purchased item or the reward. */
  countGoods: (client: TestClient) => Promise<number>;
}

const payments: Record<string, Payment> = {
  'a gift': {
    path: '/v1/gift/checkout/',
    price: 10,
    load(contactId) {
      const { useSingleGiftCheckout: useSingleCheckout } = jest.requireActual<
        typeof checkoutModule
      >('@/gift-shop/shop/detail/useSingleGiftCheckout');
      const pictures = { image: 1, detailImage: 1 };
      const texts = { name: 'Heart', description: '', sold: '', extraFields: [] };
      const product = { id: 'gift-love_heart', code: 'love_heart', price: 10 };
      const item = { ...product, ...texts, ...pictures, weeklyLimit: Infinity };
      const withHook = runHook(() =>
        useSingleCheckout({
          ...{ isSheetOpen: true, item, contactId, onBeforeSend: () => {} },
          texts: { message: '', extraValue: '' },
        }),
      );
      return () => {
        withHook((checkout) => checkout.handleSingleCheckout());
        return () => withHook((checkout) => checkout.handleConfirmPurchase());
      };
    },
    async countGoods(client) {
      const { botId, cid } = await fetchChat(client);
      const path = `/v1/gift/cabinet/?botId=${botId}&cid=${cid}`;
      return (await client.call('GET', path)).body.entries.length;
    },
  },
  'call minutes': {
    path: '/v1/store/purchase',
    price: 80,
    load() {
      const { useCallMinutesPurchase: usePurchase } = jest.requireActual<typeof minutesModule>(
        './wallet/call-minutes/useCallMinutesPurchase',
      );
      const withHook = runHook(() => usePurchase({ id: 'call-10', callMinutes: 10, price: 80 }));
      return () => {
        withHook((purchase) => purchase.ask());
        return () => withHook((purchase) => purchase.confirm());
      };
    },
    countGoods: async (client) =>
      (await client.call('GET', '/v1/assets/detail')).body.asset.callMinutesBalance / 10,
  },
  'a daily check-in': {
    path: '/v1/campaign/checkin/',
    price: -120,
    isOnce: true,
    load() {
      const { useCheckIn } = jest.requireActual<typeof checkInModule>('./check-in/useCheckIn');
      const withHook = runHook(useCheckIn);
      return () => () => withHook(({ checkIn }) => checkIn());
    },
    countGoods: async (client) =>
      (await client.call('GET', '/v1/campaign/checkin/weekly')).body.completedCheckins,
  },
  "a festival's check-in": {
    path: '/v1/campaign/limitedCheckinCampaigns/mid-autumn-festival-2026/checkin',
    price: -20,
    isOnce: true,
    load() {
      const { useCampaignCheckin } = jest.requireActual<typeof campaignModule>(
        './campaign/useCampaignCheckin',
      );
      const campaign = {
        ...{ key: 'mid-autumn-festival-2026', sortOrder: 1, rewards: [], totalRewardDays: 3 },
        ...{ displayStartAt: '', displayEndAt: '', participationStatus: 'AVAILABLE' as const },
        ...{ canCheckin: true, checkedInToday: false },
      };
      const withHook = runHook(() => useCampaignCheckin(campaign, () => {}));
      return () => () => withHook(({ handleCheckin }) => handleCheckin());
    },
    async countGoods(client) {
      const path = '/v1/campaign/limitedCheckinCampaigns/current';
      return (await client.call('GET', path)).body.items[0].completedDays;
    },
  },
  "a friend's invite code": {
    path: '/v1/campaign/invitation/bind',
    price: -100,
    isOnce: true,
    load() {
      const { useInviteCodeSheet: useCodeClaim } = jest.requireActual<typeof invitationModule>(
        './invitations/useInviteCodeSheet',
      );
      const withHook = runHook(useCodeClaim);
      return () => {
        withHook((form) => form.changeCode(friendsCode));
        return () => withHook((form) => form.claim());
      };
    },
    async countGoods(client) {
      const { items } = (await client.call('GET', '/v1/bills/list')).body;
      return items.filter(({ title }: { title: string }) => title === '新用户奖励').length;
    },
  },
};

/** Renders a hook. Returns a function that gives the test access to the hook's latest result. */
function runHook<Values>(useValues: () => Values) {
  const { act, createElement } = jest.requireActual<typeof reactModule>('react');
  const { create } = jest.requireActual('react-test-renderer');
  const { QueryClientProvider } = jest.requireActual('@tanstack/react-query');
  const { queryClient } = jest.requireActual('@/core/query');
  let current!: Values;
  const HookHost = () => {
    current = useValues();
    return null;
  };
  const hookHost = createElement(
    QueryClientProvider,
    { client: queryClient },
    createElement(HookHost),
  );
  const runInAct = (work: () => void) => {
    Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
    act(work);
    // Turn off React's warnings about state changes outside of `act`, because the hook also changes
    // its state after an `await`.
    Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });
  };
  runInAct(() => void create(hookHost));
  return <Result>(withHook: (values: Values) => Result): Result => {
    let result!: Result;
    runInAct(() => void (result = withHook(current)));
    return result;
  };
}

/**
 * Fetches the ids of the user's first role and of the conversation with this role. Despite its
 * name, the request imports nothing, but returns the ids of all roles and their conversations.
 */
const fetchChat = async (client: TestClient): Promise<{ botId: string; cid: string }> =>
  (await client.call('POST', '/v1/chat/sync/conversations/batch-import', {})).body.results[0];

/** A server that closes every connection immediately. */
const brokenServer = createServer((socket) => socket.destroy());
let brokenServerUrl: string;
let backend: TestBackend;
let client: TestClient;
let friendsCode: string;
let userCount = 0;

beforeAll(async () => {
  Object.assign(globalThis, { IS_REACT_NATIVE_TEST_ENVIRONMENT: true });
  backend = await startTestBackend({ testing: true });
  const friend = await backend.signIn('friend@example.com');
  friendsCode = (await friend.call('GET', '/v1/campaign/invitation/code')).body.inviteCode
    .inviteCode;
  await new Promise<void>((resolve) => void brokenServer.listen(0, '127.0.0.1', resolve));
  brokenServerUrl = `http://127.0.0.1:${(brokenServer.address() as AddressInfo).port}`;
});
afterAll(async () => {
  brokenServer.close();
  await backend.stop();
});

beforeEach(async () => {
  mockResults.length = 0;
  await backend.send('DELETE', '/testing/faults');
  client = await backend.signIn(`payer-${++userCount}@example.com`);
  localStorage.clear();
  localStorage.setItem('accessToken', client.tokens.access);
  const { botId, cid } = await fetchChat(client);
  const contact = { id: 'chat', name: 'Noa', serverId: botId, cid };
  localStorage.setItem('contacts', JSON.stringify([contact]));
});

/** Loads the app as a new browser tab does: with the stored data, but nothing in memory. */
async function openTab({ load, path }: Payment) {
  Object.assign(globalThis, { __JOTAI_DEFAULT_STORE__: undefined });
  const tab = {} as {
    openConfirmation: ReturnType<Payment['load']>;
    setServer: (url: string) => void;
    whenOrderSent: Promise<void>;
    readShownBalance: () => Promise<number>;
    close: () => Promise<void>;
  };
  jest.isolateModules(() => {
    const { apiClient } = jest.requireActual('@/core/api');
    const { getAssets } = jest.requireActual('@/core/balance');
    const { queryClient, queryKeys } = jest.requireActual('@/core/query');
    const { QueryObserver } = jest.requireActual('@tanstack/react-query');
    apiClient.setEnv(backend.url);
    // Use `fetch`, which reports lost connections as phones and browsers do. Set no timeout,
    // because its timer would keep running after a refused connection.
    const { http } = jest.requireActual('@/core/api/http');
    Object.assign(http.defaults, { adapter: 'fetch', timeout: 0 });
    tab.whenOrderSent = new Promise((resolve) => {
      http.interceptors.request.use((request: { url: string }) => {
        if (request.url === path) resolve();
        return request;
      });
    });
    const balance = new QueryObserver(queryClient, {
      queryKey: [queryKeys.assets],
      queryFn: () => getAssets(),
    });
    const stop = balance.subscribe(() => {});
    tab.close = async () => {
      await tab.readShownBalance();
      stop();
      queryClient.clear();
    };
    tab.openConfirmation = load('chat');
    tab.setServer = apiClient.setEnv;
    tab.readShownBalance = async () => {
      while (balance.getCurrentResult().isFetching) await wait(5);
      return balance.getCurrentResult().data.asset.balance;
    };
  });
  await tab.readShownBalance();
  return tab;
}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function fetchAccount({ countGoods }: Payment) {
  const { items } = (await client.call('GET', '/v1/bills/list?limit=200')).body;
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  const sum = items.reduce((total: number, { amount }: { amount: number }) => total + amount, 0);
  return { goods: await countGoods(client), balance: asset.balance + asset.timedBalance, sum };
}

function getExpectedAccount({ price, isOnce }: Payment, orderCount: number) {
  const goods = isOnce ? Math.min(1, orderCount) : orderCount;
  return { goods, balance: 1000 - price * goods, sum: 1000 - price * goods };
}

describe.each(Object.entries(payments))('%s', (_, payment) => {
  const { path, isOnce } = payment;
  const setFault = (fault: object) => backend.send('POST', '/testing/faults', { path, ...fault });

  it.each([
    ['without errors', {}, 1, 'done'],
    ['while the server is down', { status: 503, times: 0 }, 0, 'failed'],
    ['while the server cannot be reached', 'away', 0, 'failed'],
    ['if a response is lost', { loseAnswer: true }, 1, 'done'],
    ['if all responses are lost', { loseAnswer: true, times: 0 }, 1, 'done'],
  ])('is never paid twice %s', async (_condition, fault, orderCount, expectedResult) => {
    const tab = await openTab(payment);
    if (fault === 'away') tab.setServer(brokenServerUrl);
    else await setFault(fault as object);
    const confirm = tab.openConfirmation();
    await Promise.all([confirm(), confirm()]);
    expect(mockResults).toEqual([expectedResult]);
    expect(await fetchAccount(payment)).toEqual(getExpectedAccount(payment, orderCount));

    tab.setServer(backend.url);
    await backend.send('DELETE', '/testing/faults');
    expect(await tab.readShownBalance()).toBe(getExpectedAccount(payment, orderCount).balance);
    // The user opens and confirms the purchase again, which creates a second order.
    await tab.openConfirmation()();
    expect(await fetchAccount(payment)).toEqual(getExpectedAccount(payment, orderCount + 1));
    await tab.close();
  });

  it('is paid once if the page is reloaded before the response', async () => {
    const tab = await openTab(payment);
    await setFault({ delay: 100, loseAnswer: true });
    const paying = tab.openConfirmation()();
    await tab.whenOrderSent;
    // A real reload stops all scripts of the old page. Simulate this by making the old page's later
    // requests fail.
    tab.setServer(brokenServerUrl);
    const reloaded = await openTab(payment);
    await paying;
    expect(await fetchAccount(payment)).toEqual(getExpectedAccount(payment, 1));
    tab.setServer(backend.url);
    await Promise.all([tab.close(), reloaded.close()]);
  });

  it('is paid correctly if two tabs pay at the same time', async () => {
    const tabs = await Promise.all([openTab(payment), openTab(payment)]);
    await Promise.all(tabs.map((tab) => tab.openConfirmation()()));
    expect(mockResults.sort()).toEqual(['done', isOnce ? 'failed' : 'done']);
    expect(await fetchAccount(payment)).toEqual(getExpectedAccount(payment, 2));
    await Promise.all(tabs.map((tab) => tab.close()));
  });

  it('updates an outdated balance after the server has rejected the payment', async () => {
    const [tab, other] = await Promise.all([openTab(payment), openTab(payment)]);
    await other.openConfirmation()();
    await setFault({ status: 402 });
    await tab.openConfirmation()();
    expect(await tab.readShownBalance()).toBe(getExpectedAccount(payment, 1).balance);
    await Promise.all([tab.close(), other.close()]);
  });
});
