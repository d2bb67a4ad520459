import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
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

it('keeps unsent memories and edits, and drops memories that were deleted on the server', () => {
  const synced = { id: 'gone', content: 'gone' };
  const local = [{ content: 'new' }, synced, edit, { content: 'b' }];
  expect(mergeContactAndRemoteMemories(local, [remote('a'), remote('b'), remote(' ')])).toEqual([
    { ...edit, id: 'id-a' },
    remote('b'),
    { content: 'new' },
  ]);
  expect(contentsOf(mergeContactAndRemoteMemories(local, []))).toEqual(['new', 'A', 'b']);
});

it('merges lists without duplicates', () => {
  const duplicates = [{ content: 'x' }, { content: 'x' }];
  expect(mergeMemoryLists([], duplicates)).toEqual(duplicates);
  expect(contentsOf(mergeMemoryLists([{ content: 'y' }], duplicates))).toEqual(['y', 'x']);
});

it('the editor begins with the old text field only if there are no other memories', () => {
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

  it('are fetched once in half an hour, and merged with those written during the request', async () => {
    get.mockImplementation(async () => {
      setMemoryListByCid('c', [{ content: 'meanwhile' }]);
      return { memories: [remote('a')] };
    });
    expect(contentsOf(await resolvePromptMemoryList(role))).toEqual(['a', 'meanwhile']);
    expect(contentsOf(await resolvePromptMemoryList(role))).toEqual(['a', 'meanwhile']);
    expect(get).toHaveBeenCalledTimes(1);
  });

  it('are those on the device if the request fails, and are requested again next time', async () => {
    setMemoryListByCid('c', [{ content: 'local' }]);
    get.mockRejectedValue(new Error('Network Error'));
    expect(contentsOf(await resolvePromptMemoryList(role))).toEqual(['local']);
    expect(isMemoryListCacheFresh('c')).toBe(false);
  });

  it('are empty after a sign-out during the request', async () => {
    setMemoryListByCid('c', []);
    get.mockImplementation(async () => {
      abortAllRunningTasksOfSession();
      return { memories: [remote('a')] };
    });
    expect(await resolvePromptMemoryList(role)).toEqual([]);
    expect(getMemoryListByCid('c')).toEqual([]);
  });
});
