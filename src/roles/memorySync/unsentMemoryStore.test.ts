import { apiClient } from '@/core/api';
import { atomStore, getContacts, setContacts, SyncStorage } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';
import { LEGACY_MEMORY_TS_START } from '../memories/memoryTimestamps';
import { recordDeletedMemoryIds } from './deletedMemories';
import { getMemoryListByCid, setMemoryListByCid } from './memoryCache';
import { pauseContactMemorySync, resumeContactMemorySync } from './memorySyncPause';
import { saveMemorySyncProgress } from './syncProgress';
import { hasAnyUnsentMemories, sendMemoriesBeforeSignOut } from './unsentMemories';
import { restoreUnsentMemories, saveUnsentMemoriesForNextSignIn } from './unsentMemoryStore';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { post: jest.fn(), delete: jest.fn() },
}));

allowLogs('Failed to send a memory');

const mika: Contact = { id: 'mika', name: 'Mika', cid: 'cid', serverId: 'bot' };
/** A memory that the server does not have yet, for example because the request has failed. */
const tea: MemoryItem = {
  clientMemoryId: 'tea',
  clientMemoryTs: LEGACY_MEMORY_TS_START + 2,
  content: 'likes tea',
};
const known: MemoryItem = {
  ...tea,
  id: '1',
  clientMemoryId: 'known',
  clientMemoryTs: LEGACY_MEMORY_TS_START,
};

let server: string[];
let isDown: boolean;

function signIn(userId: string, ...roles: Contact[]): void {
  SyncStorage.setItem('user_id', userId);
  setContacts(() => roles);
  atomStore.set(memoryListMapAtom, {});
  saveMemorySyncProgress({ convertedCids: [], syncedCids: [], status: 'done' });
}

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  [server, isDown] = [['gone'], false];
  jest.mocked(apiClient.post).mockImplementation(async (_, body) => {
    if (isDown) throw new Error('Network Error');
    server.push((body as MemoryItem).clientMemoryId!);
    return { ...(body as MemoryItem), id: 'new' };
  });
  jest.mocked(apiClient.delete).mockImplementation(async (_, { data } = {}) => {
    if (isDown) throw new Error('Network Error');
    server = server.filter((id) => id !== (data as MemoryItem).clientMemoryId);
  });
  signIn('anna', mika);
});

test('unsent memories are sent before the sign-out', async () => {
  setMemoryListByCid('cid', [tea, known]);
  recordDeletedMemoryIds('cid', ['gone']);
  pauseContactMemorySync('session-ending');
  expect(hasAnyUnsentMemories()).toBe(true);
  await sendMemoriesBeforeSignOut(() => true);
  resumeContactMemorySync('session-ending');
  expect(server).toEqual(['tea']);
  expect(hasAnyUnsentMemories()).toBe(false);
});

test('a deletion stays stored until the id of the conversation is known', async () => {
  recordDeletedMemoryIds('cid', ['gone']);
  saveUnsentMemoriesForNextSignIn('anna');
  signIn('anna', { ...mika, cid: undefined });
  restoreUnsentMemories();
  signIn('anna', mika);
  restoreUnsentMemories();
  await sendMemoriesBeforeSignOut(() => true);
  expect(server).toEqual([]);
});

test('memories of early app versions, which have no ids, are restored as well', async () => {
  signIn('anna', { ...mika, cid: undefined, memories: 'likes tea' });
  saveUnsentMemoriesForNextSignIn('anna');
  signIn('anna', mika);
  restoreUnsentMemories();
  expect(getMemoryListByCid('cid')).toMatchObject([{ content: 'likes tea' }]);
  expect(hasAnyUnsentMemories()).toBe(true);
});

test.each([
  ['the server cannot be reached', mika],
  ['the role has no conversation yet', { ...mika, cid: undefined }],
])(
  'an unsent memory is restored at the next sign-in of the same user only: %s',
  async (_, role) => {
    isDown = true;
    signIn('anna', { ...role, memoryList: [tea, known] });
    if (role.cid) recordDeletedMemoryIds(role.cid, ['gone']);
    await sendMemoriesBeforeSignOut(() => true);
    saveUnsentMemoriesForNextSignIn('anna');

    signIn('ben', mika);
    restoreUnsentMemories();
    expect(hasAnyUnsentMemories()).toBe(false);

    // Simulate an app start without a network: Anna is signed in, but her roles are not loaded. Her
    // unsent memories must stay stored until the role is loaded.
    signIn('anna');
    restoreUnsentMemories();
    signIn('anna', mika);
    restoreUnsentMemories();
    expect(getMemoryListByCid('cid')).toMatchObject([tea]);
    isDown = false;
    await sendMemoriesBeforeSignOut(() => true);
    expect(server).toEqual(role.cid ? ['tea'] : ['gone', 'tea']);
    expect(getContacts()[0]?.memoryList).toMatchObject([{ id: 'new', content: 'likes tea' }]);
    expect(SyncStorage.getItem('unsent_memories:anna')).toBeNull();
  },
);
