import { apiClient } from '@/core/api';
import { abortSession } from '@/core/events';
import type { Contact, MemoryItem } from '@/model';
import { getMemoryListByCid, isMemoryListCacheFresh, setMemoryListByCid } from '@/roles/memorySync';
import { getInitialMemoryList, mergeContactAndRemoteMemories, mergeMemoryLists } from '.';
import { resolvePromptMemoryList } from './resolvePromptMemoryList';

jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() } }));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn() },
}));
const get = jest.mocked(apiClient.get);

const remote = (content: string, id = content) => ({
  id: `id-${id}`,
  clientMemoryId: `client-${id}`,
  clientMemoryTs: 1,
  content,
});
const edit: MemoryItem = {
  id: 'old',
  clientMemoryId: 'client-a',
  content: 'A',
  pendingUpdate: true,
};
const contentsOf = (list?: MemoryItem[]) => list?.map(({ content }) => content);

it('keeps what the server has yet to get, and drops what it has dropped', () => {
  const synced = { id: 'gone', content: 'gone' };
  const own = [{ content: 'new' }, synced, edit, { content: 'b' }];
  expect(mergeContactAndRemoteMemories(own, [remote('a'), remote('b'), remote(' ')])).toEqual([
    { ...edit, id: 'id-a' },
    remote('b'),
    { content: 'new' },
  ]);
  expect(contentsOf(mergeContactAndRemoteMemories(own, []))).toEqual(['new', 'A', 'b']);
});

it('joins lists without doubling', () => {
  const twins = [{ content: 'x' }, { content: 'x' }];
  expect(mergeMemoryLists([], twins)).toEqual(twins);
  expect(contentsOf(mergeMemoryLists([{ content: 'y' }], twins))).toEqual(['y', 'x']);
});

it('begins editing with the older text when there is nothing else', () => {
  const role: Contact = { id: 'r', name: 'R', memories: 'first\nsecond' };
  expect(contentsOf(getInitialMemoryList(role, []))).toEqual(['second', 'first']);
  expect(contentsOf(getInitialMemoryList(role, [remote('a')]))).toEqual(['a']);
});

describe('the memories of a prompt', () => {
  const role: Contact = { id: 'r', name: 'R', cid: 'c', serverId: 's', memoryList: [edit] };

  beforeEach(() => {
    localStorage.clear();
    get.mockReset();
  });

  it('come from the server once in half an hour, with what was written meanwhile', async () => {
    get.mockImplementation(async () => {
      setMemoryListByCid('c', [{ content: 'meanwhile' }]);
      return { memories: [remote('a')] };
    });
    expect(contentsOf(await resolvePromptMemoryList(role))).toEqual(['a', 'meanwhile']);
    expect(contentsOf(await resolvePromptMemoryList(role))).toEqual(['a', 'meanwhile']);
    expect(get).toHaveBeenCalledTimes(1);
  });

  it('are the own ones when nobody answers, who is asked again', async () => {
    setMemoryListByCid('c', [{ content: 'own' }]);
    get.mockRejectedValue(new Error('Network Error'));
    expect(contentsOf(await resolvePromptMemoryList(role))).toEqual(['own']);
    expect(isMemoryListCacheFresh('c')).toBe(false);
  });

  it("are nobody else's after a sign-out", async () => {
    setMemoryListByCid('c', []);
    get.mockImplementation(async () => {
      abortSession();
      return { memories: [remote('a')] };
    });
    expect(await resolvePromptMemoryList(role)).toEqual([]);
    expect(getMemoryListByCid('c')).toEqual([]);
  });
});
