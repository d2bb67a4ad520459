import { abortAllRunningTasksOfSession } from '@/core/events';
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
import { mockApi } from '@/session/testing';
import {
  addMemory,
  changeMemoryText,
  createMemoryEditState,
  mergeFetchedMemoriesIntoEditor,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';
import { getMemoryRenderKey } from './memoryIds';
import { saveMemories, type SaveMemoriesResult } from './saveMemories';

jest.mock('expo-router', () => ({ router: {} }));

allowLogs('Failed to send a memory');

const PATH = '/v1/chat/memories/';
const START = Date.UTC(2026, 5, 1);
const role: Contact = { id: 'role', name: 'Noa', cid: 'cid', serverId: 'bot' };

/** The memories on the simulated server, newest first. */
let serverMemories: Map<string, RemoteMemory>;
let getProblem: (call: string, content?: string) => 'refused' | 'unanswered' | undefined;
let onRequest: () => void;

const answerFor = (method: string, act: (body: RemoteMemory) => object | undefined) => {
  return (data: unknown) => {
    const body = JSON.parse(data as string) as RemoteMemory;
    onRequest();
    const problem = getProblem(method, body.content);
    if (problem === 'refused') return { status: 503 };
    const answer = act(body);
    if (problem === 'unanswered') return { status: 0 };
    if (answer) return { body: answer };
    return method === 'update' ? { status: 404 } : { status: 400, body: { code: 1500 } };
  };
};

function change(body: RemoteMemory): RemoteMemory | undefined {
  const known = serverMemories.get(body.clientMemoryId);
  if (known) serverMemories.set(known.clientMemoryId, { ...known, content: body.content });
  return serverMemories.get(body.clientMemoryId);
}

function create(body: RemoteMemory): RemoteMemory | undefined {
  if (serverMemories.has(body.clientMemoryId)) return undefined;
  serverMemories.set(body.clientMemoryId, { ...body, id: `server-${body.clientMemoryId}` });
  return serverMemories.get(body.clientMemoryId);
}

let refusedWords: string[] | undefined;

beforeEach(() => {
  jest.clearAllMocks();
  getProblem = () => undefined;
  onRequest = () => undefined;
  refusedWords = undefined;
  serverMemories = new Map();
  for (let index = 199; index >= 0; index -= 1) {
    create({
      id: '',
      clientMemoryId: `m${index}`,
      clientMemoryTs: START + index,
      content: `memory ${index}`,
    });
  }
  setContacts(() => [role]);
  setMemoryListByCid('cid', [...serverMemories.values()]);
  mockApi({
    'POST /v1/ai/text/check': () => ({
      body: { isApproved: !refusedWords, hint: refusedWords ?? [] },
    }),
    [`GET ${PATH}`]: () => ({ body: { memories: [...serverMemories.values()] } }),
    [`POST ${PATH}`]: answerFor('create', create),
    [`PUT ${PATH}`]: answerFor('update', change),
    [`DELETE ${PATH}`]: answerFor('delete', (body) => {
      serverMemories.delete(body.clientMemoryId);
      return {};
    }),
  });
});

const startEditingCached = () => createMemoryEditState(getMemoryListByCid('cid'));
const findKey = ({ rows }: MemoryEditState, content: string) =>
  getMemoryRenderKey(rows.find((item) => item.content === content)!);
const getSortedTexts = (list: Iterable<MemoryItem>) =>
  [...list].map(({ content }) => content).sort();

function edit(): MemoryEditState {
  let editing = addMemory(startEditingCached(), ' brand new ');
  editing = changeMemoryText(editing, findKey(editing, 'memory 7'), 'memory seven');
  return removeMemory(editing, findKey(editing, 'memory 150'));
}

/** Returns the editor's state after a save, including the changes that failed. */
function getUnfinished(result: SaveMemoriesResult): MemoryEditState {
  if (result.kind !== 'saved') throw new Error('The changes were not saved');
  return result.editing;
}

const getEditedTexts = () => [
  'brand new',
  'memory seven',
  ...Array.from({ length: 200 }, (_, index) => `memory ${index}`).filter(
    (_, index) => index !== 7 && index !== 150,
  ),
];

function expectStoredEverywhere(texts: string[]): void {
  const expected = [...texts].sort();
  expect(getSortedTexts(serverMemories.values())).toEqual(expected);
  expect(getSortedTexts(getMemoryListByCid('cid'))).toEqual(expected);
  expect(getSortedTexts(getContacts()[0]!.memoryList!)).toEqual(expected);
}

test('saves changes to 200 memories without losing or duplicating any', async () => {
  const result = await saveMemories('role', edit());
  expect(result).toMatchObject({ kind: 'saved', failureCount: 0 });
  expectStoredEverywhere(getEditedTexts());
  const [first] = getMemoryListByCid('cid');
  expect(first).toMatchObject({ content: 'brand new', id: `server-${first!.clientMemoryId}` });
  expect(getMemoryListByCid('cid').some(({ pendingUpdate }) => pendingUpdate)).toBe(false);
});

test.each(['create', 'update', 'delete'] as const)(
  'a failed %s request is repeated by the next save, whether or not the server has carried it out',
  async (method) => {
    for (const problem of ['refused', 'unanswered'] as const) {
      getProblem = (call) => (call === method ? problem : undefined);
      const first = await saveMemories('role', edit());
      expect(first).toMatchObject({ kind: 'saved', failureCount: 1 });
      expect(getSortedTexts(getMemoryListByCid('cid'))).toEqual(getEditedTexts().sort());

      getProblem = () => undefined;
      const second = await saveMemories('role', getUnfinished(first));
      expect(second).toMatchObject({ kind: 'saved', failureCount: 0 });
      expectStoredEverywhere(getEditedTexts());

      // Restore the initial state for the next iteration.
      serverMemories.delete(getMemoryListByCid('cid')[0]!.clientMemoryId!);
      change({ ...serverMemories.get('m7')!, content: 'memory 7' });
      create({
        id: '',
        clientMemoryId: 'm150',
        clientMemoryTs: START + 150,
        content: 'memory 150',
      });
      setMemoryListByCid('cid', [...serverMemories.values()]);
    }
  },
);

test.each(['refused', 'unanswered'] as const)(
  '%s requests are repeated later, and deleted memories do not return',
  async (problem) => {
    getProblem = () => problem;
    const result = await saveMemories('role', edit());
    expect(result).toMatchObject({ kind: 'saved', failureCount: 3 });
    const page = await getChatMemoriesPaginated({ cid: 'cid', memberId: 'bot', limit: 30 });
    expect(getSortedTexts(page.memories!)).not.toContain('memory 150');

    getProblem = () => undefined;
    await expect(sendUnsentMemories(role)).resolves.toBe(true);
    expectStoredEverywhere(getEditedTexts());
    await expect(sendUnsentMemories(role)).resolves.toBe(false);
  },
);

test('an older text never replaces a newer one on the server', async () => {
  getProblem = () => 'refused';
  await saveMemories('role', edit());
  getProblem = () => undefined;
  const editing = startEditingCached();
  const newer = changeMemoryText(editing, findKey(editing, 'memory seven'), 'memory VII');
  await Promise.all([sendUnsentMemories(role), saveMemories('role', newer)]);
  expectStoredEverywhere(
    getEditedTexts().map((text) => (text === 'memory seven' ? 'memory VII' : text)),
  );
});

test('keeps a changed memory that another device has deleted', async () => {
  serverMemories.delete('m7');
  const result = await saveMemories('role', edit());
  expect(result).toMatchObject({ kind: 'saved', failureCount: 0 });
  expectStoredEverywhere(getEditedTexts());
});

test('sends a change to a memory whose creation got no response', async () => {
  getProblem = (call) => (call === 'create' ? 'unanswered' : undefined);
  const first = await saveMemories('role', addMemory(startEditingCached(), 'tea'));
  getProblem = () => undefined;
  const editing = getUnfinished(first);
  await saveMemories(
    'role',
    changeMemoryText(editing, findKey(editing, 'tea'), 'tea with oat milk'),
  );
  expect(getSortedTexts(serverMemories.values())).toContain('tea with oat milk');
  expect(serverMemories.size).toBe(201);
});

test('keeps memories that the role adds during the editing', async () => {
  const editing = edit();
  const remember = (name: string) => {
    const memory = { content: name, clientMemoryId: name, clientMemoryTs: Date.now() };
    create({ ...memory, id: '' });
    setMemoryListByCid('cid', [serverMemories.get(name)!, ...getMemoryListByCid('cid')]);
  };
  remember('while editing');
  onRequest = () => {
    onRequest = () => undefined;
    remember('while saving');
  };
  await saveMemories('role', editing);
  expectStoredEverywhere([...getEditedTexts(), 'while editing', 'while saving']);
});

test('does not duplicate memories that are uploaded in the background', async () => {
  serverMemories.clear();
  const texts = ['one', 'two', 'three', 'three'];
  const old = texts.map((content, index) => ({ content, clientMemoryTs: START - index }));
  setMemoryListByCid('cid', old);
  let editing = startEditingCached();
  old.forEach((item, index) => create({ ...item, id: '', clientMemoryId: `up${index}` }));
  setMemoryListByCid('cid', [...serverMemories.values()]);

  editing = changeMemoryText(editing, findKey(editing, 'one'), 'first');
  editing = removeMemory(editing, findKey(editing, 'two'));
  await saveMemories('role', editing);
  expectStoredEverywhere(['first', 'three', 'three']);
});

test('adds a further page during the editing, without restoring deleted memories', async () => {
  const all = [...serverMemories.values()];
  setMemoryListByCid('cid', all.slice(0, 30));
  let editing = startEditingCached();
  editing = removeMemory(editing, findKey(editing, 'memory 199'));
  editing = changeMemoryText(editing, findKey(editing, 'memory 198'), '  ');
  editing = mergeFetchedMemoriesIntoEditor(editing, all);
  expect(editing.rows).toHaveLength(199);
  await saveMemories('role', editing);
  expectStoredEverywhere(Array.from({ length: 198 }, (_, index) => `memory ${index}`));
});

test('does not delete memories that were never shown', async () => {
  setMemoryListByCid('cid', [...serverMemories.values()].slice(0, 30));
  const editing = startEditingCached();
  await saveMemories('role', removeMemory(editing, findKey(editing, 'memory 180')));
  expect(serverMemories.size).toBe(199);
});

test('a removed memory without a client id counts as a failure', async () => {
  setMemoryListByCid('cid', [{ id: 'old', content: 'old', clientMemoryTs: START }]);
  const editing = startEditingCached();
  const result = await saveMemories('role', removeMemory(editing, findKey(editing, 'old')));
  expect(result).toMatchObject({ kind: 'saved', failureCount: 1 });
});

test('removes sensitive words, and saves nothing if moderation names none', async () => {
  refusedWords = ['brand new', 'seven'];
  await saveMemories('role', edit());
  expectStoredEverywhere(['memory', ...getEditedTexts().slice(2)]);

  refusedWords = [];
  await expect(
    saveMemories('role', addMemory(startEditingCached(), 'something else')),
  ).resolves.toEqual({
    kind: 'notSaved',
  });
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(serverMemories.size).toBe(199);
});

test('the memories of a role without a conversation stay on the device', async () => {
  setContacts(() => [{ id: 'role', name: 'Noa', memories: 'older\nnewer' }]);
  const editing = createMemoryEditState([
    { content: 'newer', clientMemoryTs: START + 1 },
    { content: 'older', clientMemoryTs: START },
  ]);
  const result = await saveMemories('role', addMemory(editing, 'newest'));
  expect(result).toMatchObject({ kind: 'saved', failureCount: 1 });
  expect(getContacts()[0]).toMatchObject({
    memories: '',
    memoryList: [{ content: 'newest' }, { content: 'newer' }, { content: 'older' }],
  });
});

test('saves nothing for the next account', async () => {
  onRequest = () => {
    abortAllRunningTasksOfSession();
    setContacts(() => [{ ...role, memoryList: [] }]);
  };
  await expect(saveMemories('role', edit())).resolves.toEqual({ kind: 'notSaved' });
  expect(getContacts()[0]!.memoryList).toEqual([]);
});
