/*
 * Checks how a role's memories are converted, capped, given times and cut to fit a prompt. Lists
 * run newest first while the text form runs oldest first, so the expected orders flip between the
 * two. The tests of the cap and of the cache also depend on shared state: they first write to
 * `SyncStorage` or `atomStore`, which the tested functions read when they are called.
 */
import { atomStore, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { MemoryItem } from '@/model';
import {
  convertMemoriesToList,
  ensureMemoryListClientTimestamps,
  getCachedOrContactMemoryList,
  getNextClientMemoryTs,
  getPreferredMemoryList,
  getPromptMemoriesText,
  LEGACY_MEMORY_TS_START,
  limitMemoryListItemsForSyncedCid,
  memoryListMapAtom,
  memoryListToMemories,
  normalizeMemoryList,
} from '.';

const contentsOf = (list: readonly MemoryItem[]) => list.map(({ content }) => content);
/**
 * Every item gets a server id, so the cap may remove it unless `extra` marks it as changed.
 */
const makeList = (count: number, extra: Partial<MemoryItem> = {}): MemoryItem[] =>
  Array.from({ length: count }, (_, i) => ({ content: `m${i}`, id: `id${i}`, ...extra }));

describe('formats of memories', () => {
  it('converts between text and list', () => {
    const list = convertMemoriesToList('a\n\n b \nc');
    expect(contentsOf(list)).toEqual(['c', 'b', 'a']);
    expect(memoryListToMemories(list)).toBe('a\nb\nc');
  });

  it('removes empty memories and invalid times', () => {
    // The time is a string, which `Number.isFinite` rejects without converting it, so the field is
    // dropped instead of becoming 7.
    const broken = { content: ' x ', clientMemoryTs: '7' } as unknown as MemoryItem;
    expect(normalizeMemoryList([' y ', ' ', broken])).toEqual([{ content: 'y' }, { content: 'x' }]);
  });

  it('merges text and list without duplicates', () => {
    const holder = { memoryList: [{ content: 'x' }], memories: 'y\nx' };
    expect(contentsOf(getPreferredMemoryList(holder))).toEqual(['x', 'y']);
  });
});

describe('the maximum length of a list', () => {
  it('removes the oldest memories, but only those that the server has', () => {
    // The two memories without an id are at the end, where the oldest are. A plain cut after 30
    // items would lose them.
    const list = [...makeList(35), { content: 'new 1' }, { content: 'new 2' }];
    expect(limitMemoryListItemsForSyncedCid('unsynced', list)).toHaveLength(37);

    SyncStorage.setItem(
      STORAGE_KEYS.MEMORY_SYNC_PROGRESS,
      JSON.stringify({ syncedCids: ['synced'] }),
    );
    // Two memories exist only on the device, which leaves 30 - 2 = 28 places for uploaded ones: m0
    // to m27.
    const limited = contentsOf(limitMemoryListItemsForSyncedCid('synced', list));
    expect(limited).toHaveLength(30);
    expect(limited.slice(-3)).toEqual(['m27', 'new 1', 'new 2']);

    // Unsent edits count as existing only on the device, so the list may stay above the maximum.
    const edited = makeList(40, { pendingUpdate: true });
    expect(limitMemoryListItemsForSyncedCid('synced', edited)).toHaveLength(40);
  });
});

describe('client timestamps', () => {
  it('increase from the oldest memory to the newest', () => {
    const memoryWithLateTime = LEGACY_MEMORY_TS_START + 100;
    const list = [
      { content: 'c' },
      { content: 'b', clientMemoryTs: memoryWithLateTime },
      { content: 'a' },
    ];
    // From the oldest: `a` gets the start time, `b` keeps its later time, and `c` gets the time of
    // `b` plus 1.
    const times = ensureMemoryListClientTimestamps(list).map((item) => item.clientMemoryTs);
    expect(times).toEqual([memoryWithLateTime + 1, memoryWithLateTime, LEGACY_MEMORY_TS_START]);
  });

  it('place a new memory after all others, even if the clock was set back', () => {
    const futureTime = Date.now() + 1e12;
    expect(getNextClientMemoryTs([{ content: 'a', clientMemoryTs: futureTime }])).toBe(
      futureTime + 1,
    );
    expect(getNextClientMemoryTs([])).toBeGreaterThanOrEqual(LEGACY_MEMORY_TS_START);
  });
});

describe('the text for a prompt', () => {
  // Each memory repeats its own index, so `toItems(3, 2)` gives `000` and `11`.
  const toItems = (...lengths: number[]) =>
    lengths.map((length, i) => ({ content: String(i).repeat(length) }));

  it.each([
    ['cuts a first memory that is too long', { memoryList: toItems(600) }, 503],
    ['stops at the first memory without room', { memoryList: toItems(300, 250, 10) }, 300],
    ['takes ten memories', { memoryList: toItems(...Array<number>(12).fill(1)) }, 19],
    ['prefers an empty list to the text form', { memoryList: [], memories: 'old' }, 0],
    ['keeps the newest lines of the text form', { memories: `${'a'.repeat(800)}` }, 503],
    ['knows the word for none', { memories: '暂无' }, 0],
  ])('%s', (_, memories, length) => {
    // With a limit of 500, a cut text has 500 characters plus "...", so 503. Memories of 300 and
    // 250 need 551 with the line break, so only the first stays, and the short third one is not
    // tried. Ten single characters and nine line breaks make 19.
    expect(getPromptMemoriesText({ ...memories, maxLength: 500 })).toHaveLength(length);
  });

  it('comes from the cache, even if it is empty', () => {
    atomStore.set(memoryListMapAtom, { bound: [] });
    const own = [{ content: 'own' }];
    expect(getCachedOrContactMemoryList('bound', own)).toEqual([]);
    // `toBe` checks that the fallback is returned as the same array, not as a copy.
    expect(getCachedOrContactMemoryList('other', own)).toBe(own);
    expect(getCachedOrContactMemoryList(undefined, own)).toBe(own);
  });
});
