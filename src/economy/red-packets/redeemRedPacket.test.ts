/** @jest-environment node */
import {
  startTestBackend,
  type Client,
  type TestBackend,
} from '../../../backend/testing/testBackend';
import type * as stateModule from '@/core/state';
import type { LocalMessage, RedPacketParams } from '@/model';
import type * as claimModule from './redeemRedPacket';

const mockTold: string[] = [];
jest.mock('@/platform/toast', () => ({
  toast: { error: (words: string) => mockTold.push(words) },
}));
jest.mock('expo-router', () => ({ usePathname: () => '/' }));
jest.mock('@/platform/ids', () => ({ createId: jest.requireActual('node:crypto').randomUUID }));
jest.mock('@/core/i18n/applyPageLanguage', () => ({ applyPageLanguage: () => undefined }));
jest.mock('@/platform/pieces', () => ({ loadPiece: (read: () => unknown) => read() }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));

/* A packet's money comes once, whatever the line does, and every device learns what became of it. */

const CLAIM = '/v1/campaign/redPacket/claim';

let backend: TestBackend;
let client: Client;
let message: LocalMessage;
let users = 0;

beforeAll(async () => {
  backend = await startTestBackend({ testing: true, accessTokenSeconds: 30 * 24 * 3600 });
});
afterAll(() => backend.stop());

beforeEach(async () => {
  mockTold.length = 0;
  client = await backend.signIn(`claimer-${++users}@example.com`);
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

/** The app as a page loads it. */
function openTab() {
  Object.assign(globalThis, { __JOTAI_DEFAULT_STORE__: undefined });
  const handedOver: RedPacketParams[] = [];
  const tab = { handedOver } as {
    handedOver: RedPacketParams[];
    claim: () => Promise<boolean>;
    setServer: (url: string) => void;
  };
  jest.isolateModules(() => {
    const { apiClient } = jest.requireActual('@/core/api');
    const { redPacketParamsAtom, store } = jest.requireActual<typeof stateModule>('@/core/state');
    const { redeemRedPacket } = jest.requireActual<typeof claimModule>('./redeemRedPacket');
    apiClient.setEnv(backend.url);
    jest.requireActual('@/core/api/http').http.defaults.adapter = 'fetch';
    store.sub(redPacketParamsAtom, () => handedOver.push(store.get(redPacketParamsAtom)!));
    tab.claim = () => redeemRedPacket('noa', message);
    tab.setServer = apiClient.setEnv;
  });
  return tab;
}

const setFault = (fault: object) =>
  backend.send('POST', '/testing/faults', { path: CLAIM, ...fault });

async function readIncome(): Promise<number> {
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  return asset.balance - 1000;
}

/** What the chat is told: the packet's state, and whether the role and the server hear of it. */
const summarize = ({
  updatedOriginalMessage,
  redPacketAction,
  skipServerSync,
}: RedPacketParams) => [
  JSON.parse(updatedOriginalMessage.content).status,
  redPacketAction !== undefined,
  skipServerSync !== true,
];

const nobody = 'http://127.0.0.1:1';

it.each([
  ['no trouble', {}, 66],
  ['a lost answer', { loseAnswer: true }, 66],
  ['a server that fails', { status: 503 }, 0],
  ['a server that is out of reach', 'away', 0],
])('is claimed once, with %s at first', async (trouble, fault, income) => {
  const tab = openTab();
  if (fault === 'away') tab.setServer(nobody);
  else await setFault(fault as object);
  await Promise.all([tab.claim(), tab.claim()]);
  expect(await readIncome()).toBe(income);

  tab.setServer(backend.url);
  if (tab.handedOver.length === 0) expect(await tab.claim()).toBe(true);
  expect(await readIncome()).toBe(66);
  expect(tab.handedOver.map(summarize)).toEqual([['claimed', true, true]]);
  // Whoever has to press again reads why.
  expect(mockTold.length > 0).toBe(trouble !== 'no trouble');
});

it('was claimed before a reload, of which the server may know nothing yet', async () => {
  await openTab().claim();
  const tab = openTab();
  expect(await tab.claim()).toBe(true);
  expect(tab.handedOver.map(summarize)).toEqual([['claimed', false, true]]);
  expect(mockTold).toHaveLength(1);
  expect(await readIncome()).toBe(66);
});

it('is told to its role although the page was loaded anew before the answer came', async () => {
  await setFault({ loseAnswer: true });
  await openTab().claim();
  const tab = openTab();
  expect(await tab.claim()).toBe(true);
  expect(tab.handedOver.map(summarize)).toEqual([['claimed', true, true]]);
  expect(await readIncome()).toBe(66);
});

it('holds money that expires when it says so', async () => {
  const giver = { redPacketId: 'small-luck', senderId: 'noa' };
  const packet = (await client.call('POST', '/v1/campaign/redPacket/issue', giver)).body;
  message = { ...message, content: JSON.stringify({ ...packet, type: 'red_packet' }) };
  expect(await openTab().claim()).toBe(true);
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  expect(asset).toMatchObject({ balance: 1000, timedBalance: packet.amount });
  expect(new Date(asset.timedBalanceExpireAt)).toEqual(new Date(packet.expireAt));
});

it('has expired', async () => {
  const tab = openTab();
  backend.clock.ahead += 25 * 60 * 60_000;
  expect(await tab.claim()).toBe(true);
  expect(tab.handedOver.map(summarize)).toEqual([['expired', false, true]]);
  expect(await readIncome()).toBe(0);
});
