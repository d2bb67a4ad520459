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
import { saveMemories, type SaveResult } from './saveMemories';

jest.mock('expo-router', () => ({ router: {} }));

const PATH = '/v1/chat/memories/';
const START = Date.UTC(2026, 5, 1);
const role: Contact = { id: 'role', name: 'Noa', cid: 'cid', serverId: 'bot' };

/** The server's memories, newest first. */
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

/** Adds, changes and removes one memory each. */
function edit(): MemoryEditing {
  let editing = addMemory(begin(), ' brand new ');
  editing = changeMemory(editing, keyOf(editing, 'memory 7'), 'memory seven');
  return removeMemory(editing, keyOf(editing, 'memory 150'));
}

/** Returns the state in which the user continues to edit after a save that has partly failed. */
function getUnfinished(result: SaveResult): MemoryEditing {
  if (result.kind !== 'partlySaved') throw new Error(`The save was "${result.kind}"`);
  return result.editing;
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

test('saves changes to 200 memories without losing or duplicating any', async () => {
  const result = await saveMemories('role', edit());
  expect(result).toEqual({ kind: 'saved' });
  expectBothToHold(edited());
  const [first] = getMemoryListByCid('cid');
  expect(first).toMatchObject({ content: 'brand new', id: `server-${first!.clientMemoryId}` });
  expect(getMemoryListByCid('cid').some(({ pendingUpdate }) => pendingUpdate)).toBe(false);
});

test.each(['create', 'update', 'delete'] as const)(
  'a failed %s request is repeated by the next save, whether or not the server has carried it out',
  async (method) => {
    for (const problem of ['refused', 'unanswered'] as const) {
      trouble = (call) => (call === method ? problem : undefined);
      const first = await saveMemories('role', edit());
      expect(first).toMatchObject({ kind: 'partlySaved', failureCount: 1 });
      expect(textsOf(getMemoryListByCid('cid'))).toEqual(edited().sort());

      trouble = () => undefined;
      const second = await saveMemories('role', getUnfinished(first));
      expect(second).toEqual({ kind: 'saved' });
      expectBothToHold(edited());

      // Restore the initial state for the second problem.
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
  '%s requests are repeated later, and deleted memories do not return',
  async (problem) => {
    trouble = () => problem;
    const result = await saveMemories('role', edit());
    expect(result).toMatchObject({ kind: 'partlySaved', failureCount: 3 });
    const page = await getChatMemoriesPaginated({ cid: 'cid', memberId: 'bot', limit: 30 });
    expect(textsOf(page.memories!)).not.toContain('memory 150');

    trouble = () => undefined;
    await expect(sendUnsentMemories(role)).resolves.toBe(true);
    expectBothToHold(edited());
    await expect(sendUnsentMemories(role)).resolves.toBe(false);
  },
);

test('an older text never replaces a newer one on the server', async () => {
  trouble = () => 'refused';
  await saveMemories('role', edit());
  trouble = () => undefined;
  const editing = begin();
  const newer = changeMemory(editing, keyOf(editing, 'memory seven'), 'memory VII');
  await Promise.all([sendUnsentMemories(role), saveMemories('role', newer)]);
  expectBothToHold(edited().map((text) => (text === 'memory seven' ? 'memory VII' : text)));
});

test('keeps a changed memory that another device has deleted', async () => {
  server.delete('m7');
  const result = await saveMemories('role', edit());
  expect(result).toEqual({ kind: 'saved' });
  expectBothToHold(edited());
});

test('sends a change to a memory whose creation got no response', async () => {
  trouble = (call) => (call === 'create' ? 'unanswered' : undefined);
  const first = await saveMemories('role', addMemory(begin(), 'tea'));
  trouble = () => undefined;
  const editing = getUnfinished(first);
  await saveMemories('role', changeMemory(editing, keyOf(editing, 'tea'), 'tea with oat milk'));
  expect(textsOf(server.values())).toContain('tea with oat milk');
  expect(server.size).toBe(201);
});

test('keeps memories that the role adds during the editing', async () => {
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

test('does not duplicate memories that are uploaded in the background', async () => {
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

test('adds a further page during the editing, without restoring deleted memories', async () => {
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

test('does not delete memories that were never shown', async () => {
  setMemoryListByCid('cid', [...server.values()].slice(0, 30));
  const editing = begin();
  await saveMemories('role', removeMemory(editing, keyOf(editing, 'memory 180')));
  expect(server.size).toBe(199);
});

test('a removed memory without a client id counts as a failure', async () => {
  setMemoryListByCid('cid', [{ id: 'old', content: 'old', clientMemoryTs: START }]);
  const editing = begin();
  const result = await saveMemories('role', removeMemory(editing, keyOf(editing, 'old')));
  expect(result).toMatchObject({ kind: 'partlySaved', failureCount: 1 });
});

test('removes sensitive words, and saves nothing if moderation names none', async () => {
  refusedWords = ['brand new', 'seven'];
  await saveMemories('role', edit());
  expectBothToHold(['memory', ...edited().slice(2)]);

  refusedWords = [];
  await expect(saveMemories('role', addMemory(begin(), 'something else'))).resolves.toEqual({
    kind: 'refused',
  });
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(server.size).toBe(199);
});

test('the memories of a role without a conversation stay on the device', async () => {
  setContacts(() => [{ id: 'role', name: 'Noa', memories: 'older\nnewer' }]);
  const editing = startEditing([
    { content: 'newer', clientMemoryTs: START + 1 },
    { content: 'older', clientMemoryTs: START },
  ]);
  const result = await saveMemories('role', addMemory(editing, 'newest'));
  expect(result).toMatchObject({ kind: 'partlySaved', failureCount: 1 });
  expect(getContacts()[0]).toMatchObject({
    memories: '',
    memoryList: [{ content: 'newest' }, { content: 'newer' }, { content: 'older' }],
  });
});

test('saves nothing for the next account', async () => {
  meanwhile = () => {
    abortSession();
    setContacts(() => [{ ...role, memoryList: [] }]);
  };
  await expect(saveMemories('role', edit())).resolves.toEqual({ kind: 'cancelled' });
  expect(getContacts()[0]!.memoryList).toEqual([]);
});
