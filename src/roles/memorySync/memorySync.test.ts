/*
 * Runs the upload of memories against a mocked `apiClient`, from the conversion of old records to
 * the background retries. Each test puts roles and cached lists into the real stores, starts a
 * sync, and then compares the recorded batches with the cache and the stored progress. The mocked
 * `post` plays the server: it records each batch and asks `respondToMemory` for the result of each
 * memory, so a test changes the server's behavior by replacing that function. Pauses outlive a
 * sync, so tests that cause one must resume it.
 */
import { apiClient } from '@/core/api';
import { appEvents, EVENTS } from '@/core/events';
import {
  atomStore,
  getContacts,
  setFirstCidFetchEnded,
  setContacts,
  SyncStorage,
} from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { memoryListMapAtom } from '../memories/memoryListCache';
import { LEGACY_MEMORY_TS_START } from '../memories/memoryTimestamps';
import { convertAllContacts } from './convertContacts';
import type { MemoryImportResult, NewMemory } from './memoryApi';
import {
  getMemoryListByCid,
  isMemoryListCacheFresh,
  markMemoryListFetchedAt,
  removeMemoryListByCid,
  setMemoryListByCid,
} from './memoryCache';
import { resumeContactMemorySync } from './memorySyncPause';
import { sendMemoryChanges } from './sendMemoryChanges';
import { pauseAndDrainContactMemorySync, syncAllContactMemories } from './syncAllContactMemories';
import { getMemorySyncProgress, isCidSynced } from './syncProgress';
import { startBackgroundMemorySync } from './useBackgroundMemorySync';

// Jest moves these calls above the imports, so the modules under test get the mocked client. The
// rest of the module stays real.
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), post: jest.fn(), delete: jest.fn() },
}));
jest.mock('@/core/diagnostics', () => ({
  ...jest.requireActual('@/core/diagnostics'),
  logger: { error: jest.fn() },
}));
const { get, post, delete: remove } = jest.mocked(apiClient);

/**
 * The conversation id equals the role's id by default. Pass `cid: undefined` for a role that has
 * no conversation yet.
 */
const role = (id: string, fields: Partial<Contact> = {}): Contact => ({
  id,
  name: id,
  serverId: `bot-${id}`,
  cid: id,
  ...fields,
});
/**
 * These memories have no server id, so they count as not uploaded.
 */
const makeMemories = (count: number): MemoryItem[] =>
  Array.from({ length: count }, (_, i) => ({ content: `m${i}` }));

/** The memories in each request to the mocked server. */
let batches: NewMemory[][];
/**
 * May also throw. This rejects the whole request, as a lost connection would.
 */
let respondToMemory: (memory: NewMemory) => Partial<MemoryImportResult>;

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  atomStore.set(memoryListMapAtom, {});
  batches = [];
  respondToMemory = ({ content }) => ({ status: 'created', memoryId: `id-${content}` });
  // The account's memories are not on the server yet. With `true`, a sync would upload nothing.
  get.mockResolvedValue({ memoryImported: false });
  post.mockImplementation(async (_, body) => {
    const { memories } = body as { memories?: NewMemory[] };
    // Other posts, such as the one that marks the account as imported, have no `memories` and must
    // not count as batches.
    if (!memories) return {};
    batches.push(memories);
    return {
      results: memories.map((memory) => ({
        clientMemoryId: memory.clientMemoryId,
        ...respondToMemory(memory),
      })),
    };
  });
});

const status = () => getMemorySyncProgress().status;

it('uploads all memories that only the device has', async () => {
  // The list's 248 memories come first and the two lines of text follow as the oldest, 250 in
  // total.
  setContacts(() => [role('a', { memories: 'older\nnewer', memoryList: makeMemories(248) })]);
  convertAllContacts();
  expect(getContacts()[0]!.memories).toBe('');
  await syncAllContactMemories();

  expect(batches.map(({ length }) => length)).toEqual([100, 100, 50]);
  const sent = batches.flat();
  expect(new Set(sent.map(({ clientMemoryId }) => clientMemoryId)).size).toBe(250);
  // Times count up from the oldest: `older` gets the start time, `newer` 1 more, m247 2 more, and
  // so on up to m0 with 249 more.
  expect(sent[0]).toMatchObject({
    content: 'm0',
    memberId: 'bot-a',
    clientMemoryTs: LEGACY_MEMORY_TS_START + 249,
  });
  expect(sent.at(-1)).toMatchObject({ content: 'older', clientMemoryTs: LEGACY_MEMORY_TS_START });
  expect(getMemoryListByCid('a').every(({ id, content }) => id === `id-${content}`)).toBe(true);
  expect(getMemorySyncProgress()).toMatchObject({
    status: 'done',
    syncedCids: ['a'],
    syncStats: { totalMemories: 250, syncedMemories: 250 },
  });
});

it("uploads nothing if the account's memories are already on the server", async () => {
  setContacts(() => [role('a')]);
  setMemoryListByCid('a', makeMemories(2));
  get.mockResolvedValue({ memoryImported: true });
  await syncAllContactMemories();
  expect(batches).toEqual([]);
  expect(isCidSynced('a')).toBe(true);
  expect(status()).toBe('done');
});

// A role whose memories were refused still counts as synced, because sending them again would not
// help. A role whose request failed stays unsynced, and this keeps the status at `syncing`.
it('retries memories after an error, but not those that the server has refused', async () => {
  setContacts(() => [role('a'), role('b')]);
  setMemoryListByCid('a', makeMemories(2));
  setMemoryListByCid('b', makeMemories(1));
  respondToMemory = ({ content, memberId }) => {
    if (memberId === 'bot-a') throw new Error('offline');
    // Role `b` has only m0, so the server gives no reason here and the default `sync_failed` is
    // stored.
    return { status: 'failed', error: content === 'm0' ? undefined : 'x' };
  };
  await syncAllContactMemories();
  expect([isCidSynced('a'), isCidSynced('b'), status()]).toEqual([false, true, 'syncing']);
  expect(getMemoryListByCid('b')[0]).toMatchObject({ syncFailedReason: 'sync_failed' });

  respondToMemory = () => ({ status: 'exists', memoryId: 'known' });
  await syncAllContactMemories();
  // The failed request was recorded too, so the third batch is the retry for `a`. It must equal
  // the first one, including the client ids, so that the server can recognize memories it already
  // has.
  expect(batches).toHaveLength(3);
  expect(batches[2]).toEqual(batches[0]);
  expect(status()).toBe('done');
});

it('stops after the current batch when a sign-out begins, and stores its response', async () => {
  setContacts(() => [role('a')]);
  setMemoryListByCid('a', makeMemories(150));
  let drainPromise: Promise<void> | undefined;
  respondToMemory = () => {
    // Runs for each of the 100 memories in the batch, but `??=` starts the pause only once.
    drainPromise ??= pauseAndDrainContactMemorySync('session-ending');
    // Simulate the user adding a memory during the upload. This function runs for each uploaded
    // memory, so add the new memory only while the list has its original length.
    if (getMemoryListByCid('a').length === 150) {
      setMemoryListByCid('a', [{ content: 'new' }, ...getMemoryListByCid('a')]);
    }
    return { status: 'created', memoryId: 'id' };
  };
  const waitSeconds = syncAllContactMemories();
  await waitSeconds;
  await drainPromise;
  expect(batches).toHaveLength(1);
  const list = getMemoryListByCid('a');
  // Only the first 100 of the 150 have ids. The memory added meanwhile is still there, so the
  // response was merged into the current list and did not replace it with an older one.
  expect(list.filter(({ id }) => id)).toHaveLength(100);
  expect(list[0]).toEqual({ content: 'new' });

  // The pause is still active, so another sync sends nothing.
  await syncAllContactMemories();
  expect(batches).toHaveLength(1);
  resumeContactMemorySync('session-ending');
});

// Batches hold 100 memories, so m7 is in the first request and m120 in the second.
it.each([
  ['the current batch', 'm7'],
  ['a later batch', 'm120'],
])('a memory of %s that the user deletes during the upload stays deleted', async (_, content) => {
  setContacts(() => [role('a')]);
  setMemoryListByCid('a', makeMemories(150));
  const idsOnServer = new Set<string>();
  remove.mockImplementation(async (_path, options) => {
    const { clientMemoryId } = options!.data as MemoryItem;
    idsOnServer.delete(clientMemoryId!);
  });
  let deletion: Promise<unknown> | undefined;
  // Removes the memory from the cache before it sends the deletion, so a running upload can notice
  // that it is gone.
  const deleteMemory = () => {
    const list = getMemoryListByCid('a');
    const deletedMemories = list.filter((item) => item.content === content);
    setMemoryListByCid(
      'a',
      list.filter((item) => item.content !== content),
    );
    return sendMemoryChanges('a', () => ({
      newMemories: [],
      updatedMemories: [],
      deletedMemories,
    }));
  };
  // Keeps the standard server from `beforeEach`, which the new implementation calls after its own
  // steps.
  const respond = post.getMockImplementation()!;
  post.mockImplementation(async (path, body) => {
    // The deletion starts while the first batch is on its way, before the server has stored
    // anything. The short wait gives a deletion request the chance to overtake the upload. If it
    // did, the upload would bring the memory back and the server would end with 150 ids instead of
    // 149.
    deletion ??= deleteMemory();
    await new Promise(process.nextTick);
    const { memories = [] } = body as { memories?: NewMemory[] };
    memories.forEach(({ clientMemoryId }) => idsOnServer.add(clientMemoryId));
    return respond(path, body);
  });
  await syncAllContactMemories();
  await deletion;
  expect(idsOnServer.size).toBe(149);
  expect(getMemoryListByCid('a').every(({ id }) => id)).toBe(true);
});

describe('in the background', () => {
  let stop: () => void;
  beforeEach(() => {
    jest.useFakeTimers();
    setFirstCidFetchEnded(true);
  });
  afterEach(() => {
    stop();
    jest.useRealTimers();
    setFirstCidFetchEnded(false);
    resumeContactMemorySync('session-ending');
  });
  // The async variant also lets promises settle between timers, so `waitSeconds(0)` is enough to
  // finish requests that need no delay.
  const waitSeconds = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);

  it('retries with growing delays, and starts over when a chat is bound', async () => {
    // Without a conversation id, the memory cannot be uploaded, so each attempt leaves work for a
    // retry.
    setContacts(() => [role('a', { cid: undefined, memories: 'x' })]);
    stop = startBackgroundMemorySync();
    const counts: number[] = [];
    for (const seconds of [0, 30, 60, 120, 300, 3600]) {
      await waitSeconds(seconds);
      counts.push(get.mock.calls.length);
    }
    // Counts attempts relative to the first one. Each of the first four waits brings one more, but
    // the last hour brings none, because the delays are used up.
    expect(counts.map((count) => count - counts[0]! + 1)).toEqual([1, 2, 3, 4, 5, 5]);
    expect(status()).toBe('syncing');

    setContacts(() => [role('a', { memories: 'x' })]);
    // The event starts a new attempt at once, although no retry was scheduled any more.
    appEvents.emit(EVENTS.BIND_CID_READY);
    await waitSeconds(0);
    expect(batches).toHaveLength(1);
    expect(status()).toBe('done');
  });

  it('uploads memories even if the unsent memories of the last session are corrupt', async () => {
    SyncStorage.setItem('user_id', 'anna');
    // Valid JSON with an invalid entry, so parsing succeeds and the problem appears only when the
    // entry is used.
    SyncStorage.setItem('unsent_memories:anna', '[null]');
    setContacts(() => [role('a', { memories: 'x' })]);
    stop = startBackgroundMemorySync();
    await waitSeconds(0);
    expect(batches).toHaveLength(1);
    expect(status()).toBe('done');
  });

  it('stops at the sign-out and continues after the next sign-in', async () => {
    setContacts(() => [role('a')]);
    setMemoryListByCid('a', makeMemories(150));
    let isSignedOut = false;
    respondToMemory = ({ content }) => {
      // Signs out while the first batch is being answered, and only once, because the flag is set
      // right after.
      if (!isSignedOut) appEvents.emit(EVENTS.LOGOUT);
      isSignedOut = true;
      return { status: 'created', memoryId: content };
    };
    stop = startBackgroundMemorySync();
    await waitSeconds(3600);
    expect(batches).toHaveLength(1);
    // Unlike the drained sync above, this one does not store the response after the sign-out, so
    // all 150 memories remain to be uploaded.
    expect(getMemoryListByCid('a').some(({ id }) => id)).toBe(false);

    resumeContactMemorySync('session-ending');
    await waitSeconds(0);
    expect(status()).toBe('done');
  });
});

it('a cached list is fresh until its TTL has passed, or the clock was set back', () => {
  const halfAnHour = 30 * 60 * 1000;
  setMemoryListByCid('a', []);
  expect(isMemoryListCacheFresh('a')).toBe(false);
  markMemoryListFetchedAt('a', 1000);
  markMemoryListFetchedAt('gone', 1000);
  // The list was fetched at 1000. At 999 plus the TTL its age is 1 ms below the limit, and one
  // millisecond later it equals the limit and is no longer fresh.
  expect(isMemoryListCacheFresh('a', undefined, 999 + halfAnHour)).toBe(true);
  expect(isMemoryListCacheFresh('a', undefined, 1000 + halfAnHour)).toBe(false);
  // The age is negative here, but its absolute value reaches the limit.
  expect(isMemoryListCacheFresh('a', undefined, 1000 - halfAnHour)).toBe(false);

  setMemoryListByCid('b', []);
  removeMemoryListByCid('b');
  // Removing `b` rewrites all fetch times, and this also drops `gone`, which has a time but no
  // cached list.
  expect(SyncStorage.getItem('memory_list_cache_at')).toBe('{"a":1000}');
});

it('reads the valid parts of a corrupt record', () => {
  const stored = {
    status: 'lost',
    syncedCids: ['a'],
    convertedCids: 7,
    syncStats: { batchSize: 1 },
  };
  SyncStorage.setItem('memory_sync_progress', JSON.stringify(stored));
  // Each field is checked on its own: the unknown status becomes `idle`, the number becomes an
  // empty list, and the incomplete statistics are dropped, while `syncedCids` survives.
  expect(getMemorySyncProgress()).toEqual({
    status: 'idle',
    syncedCids: ['a'],
    convertedCids: [],
  });
});
