/** @jest-environment node */
import {
  startTestBackend,
  type TestBackend,
  type TestClient,
} from '../../../backend/testing/testBackend';
import type * as stateModule from '@/core/state';
import type { LocalMessage, RedPacketUpdate } from '@/model';
import type * as claimModule from './redeemRedPacket';

const mockErrorTexts: string[] = [];
jest.mock('@/platform/toast', () => ({
  toast: { error: (words: string) => mockErrorTexts.push(words) },
}));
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

/*
 * These tests check that a red packet is paid out only once, even if requests fail, and that the
 * result reaches all devices.
 */

const CLAIM_PATH = '/v1/campaign/redPacket/claim';

let backend: TestBackend;
let client: TestClient;
let message: LocalMessage;
let userCount = 0;

beforeAll(async () => {
  backend = await startTestBackend({ testing: true, accessTokenSeconds: 30 * 24 * 3600 });
});
afterAll(() => backend.stop());

beforeEach(async () => {
  mockErrorTexts.length = 0;
  client = await backend.signIn(`claimer-${++userCount}@example.com`);
  localStorage.clear();
  localStorage.setItem('accessToken', client.tokens.access);
  const { body: packet } = await client.call('POST', '/v1/campaign/redPacket/issue', {
    redPacketId: 'first-chats',
    senderId: 'noa',
    senderName: 'Noa',
  });
  const content = JSON.stringify({ ...packet, redPacketType: packet.type, type: 'red_packet' });
  message = { id: 'm', role: 'assistant', createdAt: 1, content };
});

/** Loads the app as a new browser tab does. */
function openTab() {
  Object.assign(globalThis, { __JOTAI_DEFAULT_STORE__: undefined });
  const chatUpdates: RedPacketUpdate[] = [];
  const tab = { chatUpdates } as {
    chatUpdates: RedPacketUpdate[];
    claim: () => Promise<boolean>;
    setServer: (url: string) => void;
    emptyClaimResponses: () => void;
  };
  jest.isolateModules(() => {
    const { apiClient } = jest.requireActual('@/core/api');
    const { redPacketParamsAtom, atomStore: store } =
      jest.requireActual<typeof stateModule>('@/core/state');
    const { redeemRedPacket } = jest.requireActual<typeof claimModule>('./redeemRedPacket');
    apiClient.setEnv(backend.url);
    const { http } = jest.requireActual('@/core/api/http');
    http.defaults.adapter = 'fetch';
    store.sub(redPacketParamsAtom, () => chatUpdates.push(store.get(redPacketParamsAtom)!));
    tab.claim = () => redeemRedPacket('noa', message);
    tab.setServer = apiClient.setEnv;
    tab.emptyClaimResponses = () =>
      http.interceptors.response.use((response: { config: { url: string } }) =>
        response.config.url === CLAIM_PATH ? { ...response, data: {} } : response,
      );
  });
  return tab;
}

const setFault = (fault: object) =>
  backend.send('POST', '/testing/faults', { path: CLAIM_PATH, ...fault });

async function readIncome(): Promise<number> {
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  return asset.balance - 1000;
}

/**
 * Returns the red packet's new status, whether the role can react to it, and whether the server
 * gets the update.
 */
const summarizeUpdate = ({
  updatedOriginalMessage,
  redPacketAction,
  skipServerSync,
}: RedPacketUpdate) => [
  JSON.parse(updatedOriginalMessage.content).status,
  redPacketAction !== undefined,
  skipServerSync !== true,
];

const unreachableUrl = 'http://127.0.0.1:1';

it.each([
  ['without errors', {}, 66],
  ['if the first response is lost', { loseAnswer: true }, 66],
  ['if the server fails first', { status: 503 }, 0],
  ['if the server cannot be reached first', 'away', 0],
])('a red packet is paid out once %s', async (condition, fault, income) => {
  const tab = openTab();
  if (fault === 'away') tab.setServer(unreachableUrl);
  else await setFault(fault as object);
  await Promise.all([tab.claim(), tab.claim()]);
  expect(await readIncome()).toBe(income);

  tab.setServer(backend.url);
  if (tab.chatUpdates.length === 0) expect(await tab.claim()).toBe(true);
  expect(await readIncome()).toBe(66);
  expect(tab.chatUpdates.map(summarizeUpdate)).toEqual([['claimed', true, true]]);
  // After each simulated fault, the first claim must have shown an error toast, even if the server
  // has paid out the money.
  expect(mockErrorTexts.length > 0).toBe(condition !== 'without errors');
});

it('claiming again after a reload updates the chat and the server, but the role does not react', async () => {
  await openTab().claim();
  const tab = openTab();
  expect(await tab.claim()).toBe(true);
  expect(tab.chatUpdates.map(summarizeUpdate)).toEqual([['claimed', false, true]]);
  expect(mockErrorTexts).toHaveLength(1);
  expect(await readIncome()).toBe(66);
});

it('the role reacts to a claim even if the page was reloaded before the response', async () => {
  await setFault({ loseAnswer: true });
  await openTab().claim();
  const tab = openTab();
  expect(await tab.claim()).toBe(true);
  expect(tab.chatUpdates.map(summarizeUpdate)).toEqual([['claimed', true, true]]);
  expect(await readIncome()).toBe(66);
});

it('an incomplete response shows an error, and the next claim finds out that the first has succeeded', async () => {
  const tab = openTab();
  tab.emptyClaimResponses();
  expect(await tab.claim()).toBe(false);
  expect(mockErrorTexts).toHaveLength(1);
  expect(await tab.claim()).toBe(true);
  expect(tab.chatUpdates.map(summarizeUpdate)).toEqual([['claimed', true, true]]);
  expect(await readIncome()).toBe(66);
});

it('timed Pirra from a red packet expire at the stated time', async () => {
  const packetRequest = { redPacketId: 'small-luck', senderId: 'noa' };
  const packet = (await client.call('POST', '/v1/campaign/redPacket/issue', packetRequest)).body;
  message = { ...message, content: JSON.stringify({ ...packet, type: 'red_packet' }) };
  expect(await openTab().claim()).toBe(true);
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  expect(asset).toMatchObject({ balance: 1000, timedBalance: packet.amount });
  expect(new Date(asset.timedBalanceExpireAt)).toEqual(new Date(packet.expireAt));
});

it('an expired red packet pays nothing', async () => {
  const tab = openTab();
  backend.clock.ahead += 25 * 60 * 60_000;
  expect(await tab.claim()).toBe(true);
  expect(tab.chatUpdates.map(summarizeUpdate)).toEqual([['expired', false, true]]);
  expect(await readIncome()).toBe(0);
});
