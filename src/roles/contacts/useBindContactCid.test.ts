import { apiClient } from '@/core/api';
import { abortSession, appEvents, EVENTS } from '@/core/events';
import {
  getBindCidReadyEmitted,
  getCidByChatId,
  getContacts,
  setBindCidReadyEmitted,
  setContacts,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import type { BotRecord } from './botRecord';
import { startBindingContacts } from './useBindContactCid';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn() },
}));
jest.mock('@/core/diagnostics', () => ({ logger: { log: jest.fn(), error: jest.fn() } }));

/** The bots on the mocked server, which gives each one a conversation. */
let bots: BotRecord[];
let requests: string[];
let refuses: (path: string, body: BotRecord) => boolean;
let ready: jest.Mock;
let stop: () => void;

function answer(path: string, body: BotRecord): unknown {
  const name = path.split('/').filter(Boolean).at(-1)!;
  requests.push(name);
  if (refuses(name, body)) throw new Error('offline');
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

/** Roles of the next user, which any step that runs too late would change. */
const nextRoles: Contact[] = [
  { id: 'x', name: 'X', cid: 'cid-bot-a' },
  { id: 'y', name: 'Y', serverId: 'bot-a' },
];

function signOut(): void {
  abortSession();
  setContacts(() => nextRoles);
  setBindCidReadyEmitted(false);
}

const a: Contact = { id: 'a', name: 'A' };
const b: Contact = { id: 'b', name: 'B' };
const known = { id: 'bot-a', clientBotId: 'a', nickname: 'A' };
const assistant: Contact = { id: OFFICIAL_ASSISTANT_ID, name: 'Helper' };

beforeEach(() => {
  bots = [];
  requests = [];
  refuses = () => false;
  setBindCidReadyEmitted(false);
  jest
    .mocked(apiClient.post)
    .mockImplementation(async (path, body) => answer(path, body as object));
  ready = jest.fn();
  appEvents.on(EVENTS.BIND_CID_READY, ready);
  stop = startBindingContacts();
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
  expect(ready).toHaveBeenCalledTimes(1);
});

test.each(['batch-import', 'last-messages'])(
  'a chat is bound and has its preview as soon as "%s" succeeds',
  async (failing) => {
    bots = [known];
    refuses = (path) => path === failing;
    await start(a);
    expect(getContacts()[0]).not.toHaveProperty('lastMessage');

    refuses = () => false;
    window.dispatchEvent(new Event('online'));
    await settle();
    expect(getContacts()).toMatchObject([{ cid: 'cid-bot-a', lastMessage: 'hello' }]);
    expect(ready).toHaveBeenCalledTimes(failing === 'batch-import' ? 2 : 1);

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

it('keeps a role that is added while the list is fetched', async () => {
  bots = [known];
  const added: Contact = { id: 'b', name: 'B', serverId: 'bot-b', cid: 'cid-bot-b' };
  refuses = (path) => {
    if (path === 'paginate') setContacts((contacts) => [added, assistant, ...contacts]);
    return false;
  };
  await start(a);
  expect(getContacts().map(({ id }) => id)).toEqual(['a', OFFICIAL_ASSISTANT_ID, 'b']);
});

it('keeps a text that is saved while the list is fetched', async () => {
  bots = [{ ...known, persona: 'old', greeting: 'written elsewhere' }];
  refuses = (path) => {
    if (path === 'paginate') setContacts(([role]) => [{ ...role!, aiPersona: 'new' }]);
    return false;
  };
  await start({ ...a, aiPersona: 'old', greeting: 'old' });
  expect(getContacts()).toMatchObject([{ aiPersona: 'new', greeting: 'written elsewhere' }]);
});

it('creates missing roles on the server, and keeps those that it refuses', async () => {
  refuses = (name, body) => name === 'bot' && body.clientBotId === 'b';
  await start(a, b, assistant);
  expect(getCidByChatId('a')).toBe('cid-bot-a');
  expect(getContacts()).toContainEqual(b);
  expect(bots).toHaveLength(1);

  refuses = () => false;
  appEvents.emit(EVENTS.LOGOUT);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
  await settle();
  expect(getCidByChatId('b')).toBe('cid-bot-b');
  expect(bots).toHaveLength(2);
});

it('emits the ready event without a network, too', async () => {
  refuses = () => true;
  await start(a, assistant);
  expect(getContacts()).toEqual([a, assistant]);
  expect(ready).toHaveBeenCalledTimes(1);
  expect(getBindCidReadyEmitted()).toBe(true);
});

it.each(['paginate', 'bot', 'batch-import', 'last-messages'])(
  'writes nothing into the next session when a sign-out meets "%s"',
  async (during) => {
    if (during !== 'bot') bots = [known];
    refuses = (name) => {
      if (name === during) signOut();
      return false;
    };
    await start(a);
    expect(requests.at(-1)).toBe(during);
    expect(getContacts()).toEqual(nextRoles);
    expect(getBindCidReadyEmitted()).toBe(false);

    refuses = () => false;
    appEvents.emit(EVENTS.LOGOUT);
    await start(b);
    expect(getCidByChatId('b')).toBe('cid-bot-b');
    expect(getBindCidReadyEmitted()).toBe(true);
  },
);
