import { abortSession } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { toast } from '@/platform/toast';
import {
  getChatMemoriesPaginated,
  getMemoryListByCid,
  sendUnsentMemories,
  setMemoryListByCid,
  type RemoteMemory,
} from '@/roles/memorySync';
import { serveApi } from '@/session/testing';
import {
  addMemory,
  changeMemory,
  removeMemory,
  startEditing,
  takeServerMemories,
  type MemoryEditing,
} from './memoryEditing';
import { getMemoryRenderKey } from './memoryNames';
import { saveMemories } from './saveMemories';

jest.mock('expo-router', () => ({ router: {} }));

const PATH = '/v1/chat/memories/';
const START = Date.UTC(2026, 5, 1);
const role: Contact = { id: 'role', name: 'Noa', cid: 'cid', serverId: 'bot' };

/** What the server remembers, newest first, and how the network treats the next requests. */
let server: Map<string, RemoteMemory>;
let trouble: (call: string, content?: string) => 'refused' | 'unanswered' | undefined;
let meanwhile: () => void;

const answerFor = (method: string, act: (body: RemoteMemory) => object | undefined) => {
  return (data: unknown) => {
    const body = JSON.parse(data as string) as RemoteMemory;
    meanwhile();
    const problem = trouble(method, body.content);
    if (problem === 'refused') return { status: 503 };
    const answer = act(body);
    if (problem === 'unanswered') return { status: 0 };
    if (answer) return { body: answer };
    return method === 'update' ? { status: 404 } : { status: 400, body: { code: 1500 } };
  };
};

function change(body: RemoteMemory): RemoteMemory | undefined {
  const known = server.get(body.clientMemoryId);
  if (known) server.set(known.clientMemoryId, { ...known, content: body.content });
  return server.get(body.clientMemoryId);
}

function create(body: RemoteMemory): RemoteMemory | undefined {
  if (server.has(body.clientMemoryId)) return undefined;
  server.set(body.clientMemoryId, { ...body, id: `server-${body.clientMemoryId}` });
  return server.get(body.clientMemoryId);
}

let refusedWords: string[] | undefined;

beforeEach(() => {
  jest.clearAllMocks();
  trouble = () => undefined;
  meanwhile = () => undefined;
  refusedWords = undefined;
  server = new Map();
  for (let index = 199; index >= 0; index -= 1) {
    create({
      id: '',
      clientMemoryId: `m${index}`,
      clientMemoryTs: START + index,
      content: `memory ${index}`,
    });
  }
  setContacts(() => [role]);
  setMemoryListByCid('cid', [...server.values()]);
  serveApi({
    'POST /v1/ai/text/check': () => ({
      body: { isApproved: !refusedWords, hint: refusedWords ?? [] },
    }),
    [`GET ${PATH}`]: () => ({ body: { memories: [...server.values()] } }),
    [`POST ${PATH}`]: answerFor('create', create),
    [`PUT ${PATH}`]: answerFor('update', change),
    [`DELETE ${PATH}`]: answerFor('delete', (body) => {
      server.delete(body.clientMemoryId);
      return {};
    }),
  });
});

const begin = () => startEditing(getMemoryListByCid('cid'));
const keyOf = ({ rows }: MemoryEditing, content: string) =>
  getMemoryRenderKey(rows.find((item) => item.content === content)!);
const textsOf = (list: Iterable<MemoryItem>) => [...list].map(({ content }) => content).sort();

/** Adds one memory, changes one and removes one. */
function edit(): MemoryEditing {
  let editing = addMemory(begin(), ' brand new ');
  editing = changeMemory(editing, keyOf(editing, 'memory 7'), 'memory seven');
  return removeMemory(editing, keyOf(editing, 'memory 150'));
}

const edited = () => [
  'brand new',
  'memory seven',
  ...Array.from({ length: 200 }, (_, index) => `memory ${index}`).filter(
    (_, index) => index !== 7 && index !== 150,
  ),
];

function expectBothToHold(texts: string[]): void {
  const expected = [...texts].sort();
  expect(textsOf(server.values())).toEqual(expected);
  expect(textsOf(getMemoryListByCid('cid'))).toEqual(expected);
  expect(textsOf(getContacts()[0]!.memoryList!)).toEqual(expected);
}

test('200 memories are edited without losing or doubling one', async () => {
  const result = await saveMemories('role', edit());
  expect(result?.failureCount).toBe(0);
  expectBothToHold(edited());
  const [first] = getMemoryListByCid('cid');
  expect(first).toMatchObject({ content: 'brand new', id: `server-${first!.clientMemoryId}` });
  expect(getMemoryListByCid('cid').some(({ pendingUpdate }) => pendingUpdate)).toBe(false);
});

test.each(['create', 'update', 'delete'] as const)(
  'a %s that fails is made good by the next save, whether it got through or not',
  async (method) => {
    for (const problem of ['refused', 'unanswered'] as const) {
      trouble = (call) => (call === method ? problem : undefined);
      const first = await saveMemories('role', edit());
      expect(first?.failureCount).toBe(1);
      expect(textsOf(getMemoryListByCid('cid'))).toEqual(edited().sort());

      trouble = () => undefined;
      const second = await saveMemories('role', first!.editing);
      expect(second?.failureCount).toBe(0);
      expectBothToHold(edited());

      // The same again from the start.
      server.delete(getMemoryListByCid('cid')[0]!.clientMemoryId!);
      change({ ...server.get('m7')!, content: 'memory 7' });
      create({
        id: '',
        clientMemoryId: 'm150',
        clientMemoryTs: START + 150,
        content: 'memory 150',
      });
      setMemoryListByCid('cid', [...server.values()]);
    }
  },
);

test.each(['refused', 'unanswered'] as const)(
  'what was %s is sent later by itself, and what was deleted stays away',
  async (problem) => {
    trouble = () => problem;
    const result = await saveMemories('role', edit());
    expect(result?.failureCount).toBe(3);
    const page = await getChatMemoriesPaginated({ cid: 'cid', memberId: 'bot', limit: 30 });
    expect(textsOf(page.memories!)).not.toContain('memory 150');

    trouble = () => undefined;
    await expect(sendUnsentMemories(role)).resolves.toBe(true);
    expectBothToHold(edited());
    await expect(sendUnsentMemories(role)).resolves.toBe(false);
  },
);

test('older words never arrive after newer ones', async () => {
  trouble = () => 'refused';
  await saveMemories('role', edit());
  trouble = () => undefined;
  const editing = begin();
  const newer = changeMemory(editing, keyOf(editing, 'memory seven'), 'memory VII');
  await Promise.all([sendUnsentMemories(role), saveMemories('role', newer)]);
  expectBothToHold(edited().map((text) => (text === 'memory seven' ? 'memory VII' : text)));
});

test('new words for a memory that another device has deleted are kept', async () => {
  server.delete('m7');
  const result = await saveMemories('role', edit());
  expect(result?.failureCount).toBe(0);
  expectBothToHold(edited());
});

test('words that were changed after a lost answer reach the server', async () => {
  trouble = (call) => (call === 'create' ? 'unanswered' : undefined);
  const first = await saveMemories('role', addMemory(begin(), 'tea'));
  trouble = () => undefined;
  const { editing } = first!;
  await saveMemories('role', changeMemory(editing, keyOf(editing, 'tea'), 'tea with oat milk'));
  expect(textsOf(server.values())).toContain('tea with oat milk');
  expect(server.size).toBe(201);
});

test('what the role comes to remember meanwhile stays', async () => {
  const editing = edit();
  const remember = (name: string) => {
    const memory = { content: name, clientMemoryId: name, clientMemoryTs: Date.now() };
    create({ ...memory, id: '' });
    setMemoryListByCid('cid', [server.get(name)!, ...getMemoryListByCid('cid')]);
  };
  remember('while editing');
  meanwhile = () => {
    meanwhile = () => undefined;
    remember('while saving');
  };
  await saveMemories('role', editing);
  expectBothToHold([...edited(), 'while editing', 'while saving']);
});

test('memories that the background uploads meanwhile are not doubled', async () => {
  server.clear();
  const texts = ['one', 'two', 'three', 'three'];
  const old = texts.map((content, index) => ({ content, clientMemoryTs: START - index }));
  setMemoryListByCid('cid', old);
  let editing = begin();
  old.forEach((item, index) => create({ ...item, id: '', clientMemoryId: `up${index}` }));
  setMemoryListByCid('cid', [...server.values()]);

  editing = changeMemory(editing, keyOf(editing, 'one'), 'first');
  editing = removeMemory(editing, keyOf(editing, 'two'));
  await saveMemories('role', editing);
  expectBothToHold(['first', 'three', 'three']);
});

test('a further page joins what is being edited, and brings nothing back', async () => {
  const all = [...server.values()];
  setMemoryListByCid('cid', all.slice(0, 30));
  let editing = begin();
  editing = removeMemory(editing, keyOf(editing, 'memory 199'));
  editing = changeMemory(editing, keyOf(editing, 'memory 198'), '  ');
  editing = takeServerMemories(editing, all);
  expect(editing.rows).toHaveLength(199);
  await saveMemories('role', editing);
  expectBothToHold(Array.from({ length: 198 }, (_, index) => `memory ${index}`));
});

test('memories that were never shown are left alone', async () => {
  setMemoryListByCid('cid', [...server.values()].slice(0, 30));
  const editing = begin();
  await saveMemories('role', removeMemory(editing, keyOf(editing, 'memory 180')));
  expect(server.size).toBe(199);
});

test('a removed memory that the server knows by its own id only counts as a failure', async () => {
  setMemoryListByCid('cid', [{ id: 'old', content: 'old', clientMemoryTs: START }]);
  const editing = begin();
  const result = await saveMemories('role', removeMemory(editing, keyOf(editing, 'old')));
  expect(result?.failureCount).toBe(1);
});

test('refused words are taken out, and a refusal without words saves nothing', async () => {
  refusedWords = ['brand new', 'seven'];
  await saveMemories('role', edit());
  expectBothToHold(['memory', ...edited().slice(2)]);

  refusedWords = [];
  await expect(saveMemories('role', addMemory(begin(), 'something else'))).resolves.toBeUndefined();
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(server.size).toBe(199);
});

test('a role without a conversation keeps its memories on the device', async () => {
  setContacts(() => [{ id: 'role', name: 'Noa', memories: 'older\nnewer' }]);
  const editing = startEditing([
    { content: 'newer', clientMemoryTs: START + 1 },
    { content: 'older', clientMemoryTs: START },
  ]);
  const result = await saveMemories('role', addMemory(editing, 'newest'));
  expect(result?.failureCount).toBe(1);
  expect(getContacts()[0]).toMatchObject({
    memories: '',
    memoryList: [{ content: 'newest' }, { content: 'newer' }, { content: 'older' }],
  });
});

test('the next account gets nothing', async () => {
  meanwhile = () => {
    abortSession();
    setContacts(() => [{ ...role, memoryList: [] }]);
  };
  await expect(saveMemories('role', edit())).resolves.toBeUndefined();
  expect(getContacts()[0]!.memoryList).toEqual([]);
});
