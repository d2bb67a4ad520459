import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
import {
  atomStore,
  getContacts,
  getGroupById,
  groupsAtom,
  setContacts,
  updateRole,
} from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { memoryListMapAtom } from '@/roles/memories';
import {
  appendGroupMemories,
  sanitizeGroupMemoryContent,
  shouldExtractGroupMemoriesThisRound,
  syncGroupMemoriesToContacts,
} from '.';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn() },
}));

test('every third round extracts memories', () => {
  const rounds = [undefined, 0, 1, 2, 3, 4, 5, 8];
  expect(rounds.filter(shouldExtractGroupMemoriesThisRound)).toEqual([2, 5, 8]);
});

test('only short ids are replaced by names', () => {
  const names = new Map([
    ['r1', '林深'],
    ['r2', 'Ben'],
    ['r3', ''],
  ]);
  const clean = (text: string) => sanitizeGroupMemoryContent(text, names);
  expect(clean('r1喜歡貓（ r2 ）， r2  也是 r3')).toBe('林深喜歡貓， Ben 也是');
  expect(clean('R1（R1）和 R2，r1-r2')).toBe('林深和 Ben，林深-Ben');
  const fact = 'R2-D2, r2-d2, mr2, an Audi R8 (R8) and r9 (r9)';
  expect(clean(fact)).toBe(fact);
});

test('a group keeps its thirty newest distinct memories', () => {
  const before = { id: 'g', updatedAt: 5 } as ChatGroup;
  atomStore.set(groupsAtom, [before]);
  appendGroupMemories('g', [' ', '']);
  expect(getGroupById('g')).toBe(before);

  for (let i = 1; i <= 31; i += 1) appendGroupMemories('g', [`fact ${i}`, ` fact ${i} `]);
  appendGroupMemories('g', ['fact 10']);
  const { memoryExtraction, updatedAt } = getGroupById('g')!;
  const list = memoryExtraction!.groupMemoryList;
  expect([list.length, list[0], list[1], list.at(-1)]).toEqual([
    30,
    'fact 10',
    'fact 31',
    'fact 2',
  ]);
  expect(updatedAt).toBe(5);
});

describe('copying memories to the members', () => {
  const role = (id: string, fields: Partial<Contact> = {}): Contact => ({
    id,
    name: id,
    cid: `${id}-cid`,
    serverId: `${id}-bot`,
    ...fields,
  });
  const remembered = (id: string) =>
    getContacts()
      .find((contact) => contact.id === id)!
      .memoryList?.map((memory) => `${memory.content}${memory.id ? ' ✓' : ''}`);
  const post = jest.mocked(apiClient.post);
  const answer = (_path: string, body: unknown) =>
    Promise.resolve({ id: 'server', ...(body as object) });

  beforeEach(() => {
    atomStore.set(memoryListMapAtom, {});
    setContacts(() => [
      role('mio', { memoryList: [{ content: '對花生過敏', id: 'old' }] }),
      role('shen'),
      role('new', { cid: undefined }),
    ]);
    post.mockReset().mockImplementation(answer as typeof apiClient.post);
  });

  test('each member gets the facts that are new to it, even if the server fails', async () => {
    post.mockRejectedValueOnce(new Error('offline'));
    await syncGroupMemoriesToContacts([
      { speakerId: 'shen', content: '對花生過敏' },
      { speakerId: 'mio', content: ' 對花生過敏' },
      { speakerId: 'shen', content: '週末去看海' },
      { speakerId: 'shen', content: ' 週末去看海 ' },
      { speakerId: 'new', content: '對花生過敏' },
      { speakerId: 'nobody', content: '對花生過敏' },
    ]);
    expect(remembered('shen')).toEqual(['週末去看海 ✓', '對花生過敏']);
    expect(remembered('mio')).toEqual(['對花生過敏 ✓']);
    expect(remembered('new')).toBeUndefined();
    expect(post).toHaveBeenCalledTimes(2);
  });

  test.each<[string, () => void, string[]]>([
    [
      'a memory that was added meanwhile is kept',
      () => {
        const [first, ...rest] = atomStore.get(memoryListMapAtom)['shen-cid']!;
        atomStore.set(memoryListMapAtom, { 'shen-cid': [{ content: '愛喝茶' }, first!, ...rest] });
      },
      ['二', '愛喝茶', '一 ✓'],
    ],
    [
      'a memory that was deleted meanwhile is not restored',
      () => atomStore.set(memoryListMapAtom, { 'shen-cid': [] }),
      ['二'],
    ],
    ['a sign-out stops the copying', abortAllRunningTasksOfSession, ['一']],
    [
      'a role without its conversation gets no more memories',
      () => updateRole('shen', { cid: '' }),
      ['一'],
    ],
  ])('%s', async (_, meanwhile, expected) => {
    post.mockImplementationOnce(((path: string, body: unknown) => {
      meanwhile();
      return answer(path, body);
    }) as typeof apiClient.post);
    post.mockRejectedValueOnce(new Error('offline'));
    await syncGroupMemoriesToContacts([
      { speakerId: 'shen', content: '一' },
      { speakerId: 'shen', content: '二' },
    ]);
    expect(remembered('shen')).toEqual(expected);
  });
});
