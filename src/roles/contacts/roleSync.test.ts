import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import {
  hasFirstCidFetchEnded,
  getCidByChatId,
  getContacts,
  setFirstCidFetchEnded,
  setContacts,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import type { BotRecord } from './botRecord';
import { startRoleSync } from './roleSync';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn() },
}));
jest.mock('@/core/diagnostics', () => ({ logger: { log: jest.fn(), error: jest.fn() } }));

/** The bots on the mocked server. Each of them has a conversation. */
let bots: BotRecord[];
let requests: string[];
let shouldRefuse: (path: string, body: BotRecord) => boolean;
let onReady: jest.Mock;
let stop: () => void;

function respond(path: string, body: BotRecord): unknown {
  const name = path.split('/').filter(Boolean).at(-1)!;
  requests.push(name);
  if (shouldRefuse(name, body)) throw new Error('offline');
  switch (name) {
    case 'paginate':
      return { bots, hasMore: false, loadMoreKey: '' };
    case 'bot':
      bots = [...bots, { ...body, id: `bot-${body.clientBotId}` }];
      return bots.at(-1);
    case 'batch-import':
      return { results: bots.map(({ id }) => ({ botId: id, cid: `cid-${id}` })) };
    default:
      return [{ cid: 'cid-bot-a', lastMessagePreview: 'hello', lastClientMessageTs: 7 }];
  }
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 10));

async function start(...contacts: Contact[]): Promise<void> {
  setContacts(() => contacts);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
}

/**
 * The roles of the user who signs in next. They have the same ids on the server as the first user's
 * roles. If the ended session still stored something, these roles would change, and the test would
 * fail.
 */
const nextRoles: Contact[] = [
  { id: 'x', name: 'X', cid: 'cid-bot-a' },
  { id: 'y', name: 'Y', serverId: 'bot-a' },
];

function signOut(): void {
  abortAllRunningTasksOfSession();
  setContacts(() => nextRoles);
  setFirstCidFetchEnded(false);
}

const a: Contact = { id: 'a', name: 'A' };
const b: Contact = { id: 'b', name: 'B' };
const known = { id: 'bot-a', clientBotId: 'a', nickname: 'A' };
const assistant: Contact = { id: OFFICIAL_ASSISTANT_ID, name: 'Helper' };

beforeEach(() => {
  bots = [];
  requests = [];
  shouldRefuse = () => false;
  setFirstCidFetchEnded(false);
  jest
    .mocked(apiClient.post)
    .mockImplementation(async (path, body) => respond(path, body as object));
  onReady = jest.fn();
  appEvents.on(EVENTS.BIND_CID_READY, onReady);
  stop = startRoleSync();
});

afterEach(() => {
  stop();
  appEvents.removeAllListeners();
});

it('binds chats once to their conversations', async () => {
  bots = [known];
  await start({ ...a, name: 'old' }, assistant);
  expect(getContacts()).toEqual([
    { ...a, serverId: 'bot-a', cid: 'cid-bot-a', lastMessage: 'hello', lastMessageTime: 7 },
    assistant,
  ]);
  expect(requests).toEqual(['paginate', 'batch-import', 'last-messages']);

  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(requests.slice(3)).toEqual(['paginate']);
  expect(onReady).toHaveBeenCalledTimes(1);
});

test.each(['batch-import', 'last-messages'])(
  'a chat is bound and has its preview as soon as "%s" succeeds',
  async (failing) => {
    bots = [known];
    shouldRefuse = (path) => path === failing;
    await start(a);
    expect(getContacts()[0]).not.toHaveProperty('lastMessage');

    shouldRefuse = () => false;
    window.dispatchEvent(new Event('online'));
    await settle();
    expect(getContacts()).toMatchObject([{ cid: 'cid-bot-a', lastMessage: 'hello' }]);
    expect(onReady).toHaveBeenCalledTimes(failing === 'batch-import' ? 2 : 1);

    requests = [];
    window.dispatchEvent(new Event('online'));
    await settle();
    expect(requests).toEqual([]);
  },
);

it('binds the roles of an account that was linked while the app runs', async () => {
  await start(assistant);
  bots = [known];
  await start(assistant, { ...a, serverId: 'bot-a' });
  expect(getContacts()[0]).toMatchObject({ cid: 'cid-bot-a', lastMessage: 'hello' });
});

it('does not restore the preview of a cleared chat', async () => {
  bots = [known];
  await start(a);
  await start({ ...getContacts()[0]!, lastMessage: '' });
  expect(getContacts()).toMatchObject([{ lastMessage: '' }]);
});

it('never binds a chat to another conversation', async () => {
  bots = [known];
  await start({ ...a, serverId: 'bot-a', cid: 'first' });
  expect(getCidByChatId('a')).toBe('first');
});

it('keeps roles that are created on the server while the list is fetched', async () => {
  bots = [known];
  const added: Contact = { id: 'c', name: 'C', serverId: 'bot-c', cid: 'cid-bot-c' };
  const uploaded: Contact = { ...b, serverId: 'bot-b', cid: 'cid-bot-b' };
  shouldRefuse = (path) => {
    if (path === 'paginate') setContacts(() => [added, uploaded, assistant, a]);
    return false;
  };
  await start(a, b);
  expect(getContacts().map(({ id }) => id)).toEqual(['a', OFFICIAL_ASSISTANT_ID, 'c', 'b']);
});

it('does not restore a role that is deleted while the list is fetched', async () => {
  bots = [known, { id: 'bot-b', clientBotId: 'b', nickname: 'B' }];
  shouldRefuse = (path) => {
    if (path === 'paginate') setContacts((contacts) => contacts.filter(({ id }) => id !== 'b'));
    return false;
  };
  await start(a, { ...b, serverId: 'bot-b' });
  expect(getContacts().map(({ id }) => id)).toEqual(['a']);
});

it('keeps a text that is saved while the list is fetched', async () => {
  bots = [{ ...known, persona: 'old', greeting: 'written elsewhere' }];
  shouldRefuse = (path) => {
    if (path === 'paginate') setContacts(([role]) => [{ ...role!, aiPersona: 'new' }]);
    return false;
  };
  await start({ ...a, aiPersona: 'old', greeting: 'old' });
  expect(getContacts()).toMatchObject([{ aiPersona: 'new', greeting: 'written elsewhere' }]);
});

it('creates missing roles on the server, and keeps those that it refuses', async () => {
  shouldRefuse = (name, body) => name === 'bot' && body.clientBotId === 'b';
  await start(a, b, assistant);
  expect(getCidByChatId('a')).toBe('cid-bot-a');
  expect(getContacts()).toContainEqual(b);
  expect(bots).toHaveLength(1);

  shouldRefuse = () => false;
  appEvents.emit(EVENTS.LOGOUT);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(getCidByChatId('b')).toBe('cid-bot-b');
  expect(bots).toHaveLength(2);
});

it('emits the ready event without a network, too', async () => {
  shouldRefuse = () => true;
  await start(a, assistant);
  expect(getContacts()).toEqual([a, assistant]);
  expect(onReady).toHaveBeenCalledTimes(1);
  expect(hasFirstCidFetchEnded()).toBe(true);
});

it.each(['paginate', 'bot', 'batch-import', 'last-messages'])(
  'writes nothing into the next session when a sign-out meets "%s"',
  async (failingRequest) => {
    if (failingRequest !== 'bot') bots = [known];
    shouldRefuse = (name) => {
      if (name === failingRequest) signOut();
      return false;
    };
    await start(a);
    expect(requests.at(-1)).toBe(failingRequest);
    expect(getContacts()).toEqual(nextRoles);
    expect(hasFirstCidFetchEnded()).toBe(false);

    shouldRefuse = () => false;
    appEvents.emit(EVENTS.LOGOUT);
    await start(b);
    expect(getCidByChatId('b')).toBe('cid-bot-b');
    expect(hasFirstCidFetchEnded()).toBe(true);
  },
);
