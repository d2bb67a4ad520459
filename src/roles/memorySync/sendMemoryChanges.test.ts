import { apiClient } from '@/core/api';
import { atomStore, setContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';
import { sendUnsentMemories } from './unsentMemories';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn(), put: jest.fn() },
}));

const role: Contact = { id: 'mika', name: 'Mika', cid: 'cid', serverId: 'bot' };
const memory: MemoryItem = {
  clientMemoryId: 'm',
  clientMemoryTs: 1,
  content: '',
  pendingUpdate: true,
};

test.each([
  ['a new memory', {}],
  ['an existing memory', { id: 'known' }],
])('a text that is edited during the request is sent again: %s', async (_, fields) => {
  setContacts(() => [role]);
  atomStore.set(memoryListMapAtom, {});
  setMemoryListByCid('cid', [{ ...memory, ...fields, content: 'likes tea' }]);
  const sent: string[] = [];
  const take = async (_path: string, body: unknown) => {
    const { content } = body as MemoryItem;
    sent.push(content);
    if (sent.length === 1) {
      const [current] = getMemoryListByCid('cid');
      setMemoryListByCid('cid', [{ ...current!, content: 'likes coffee' }]);
    }
    return { id: 'known', clientMemoryId: 'm', clientMemoryTs: 1, content };
  };
  jest.mocked(apiClient.post).mockImplementation(take as typeof apiClient.post);
  jest.mocked(apiClient.put).mockImplementation(take as typeof apiClient.put);

  while (sent.length < 5 && (await sendUnsentMemories(role)));
  expect(sent).toEqual(['likes tea', 'likes coffee']);
  expect(getMemoryListByCid('cid')).toMatchObject([{ id: 'known', content: 'likes coffee' }]);
});
