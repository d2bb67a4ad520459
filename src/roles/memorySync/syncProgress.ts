import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

const STATUSES = ['idle', 'converting', 'syncing', 'done'] as const;

export type MemorySyncStatus = (typeof STATUSES)[number];

/** How far the last upload came. */
export interface MemorySyncStats {
  totalMemories: number;
  syncedMemories: number;
  /** The conversation whose memories are on their way. */
  currentCid: string | null;
  currentCidTotal: number;
  currentCidSynced: number;
  batchSize: number;
  updatedAt: number;
}

export interface MemorySyncProgress {
  /** Conversations whose older memories were put into the cache. */
  convertedCids: string[];
  /** Conversations whose memories the server has. */
  syncedCids: string[];
  status: MemorySyncStatus;
  syncStats?: MemorySyncStats;
  /** Client ids of memories that were deleted here and that the server still has, by conversation. */
  undeleted?: Record<string, string[]>;
}

const isStats = (value: unknown): value is MemorySyncStats => {
  if (typeof value !== 'object' || value === null) return false;
  const { currentCid, ...counts } = value as MemorySyncStats;
  const { totalMemories, syncedMemories, currentCidTotal, currentCidSynced } = counts;
  return (
    (currentCid === null || typeof currentCid === 'string') &&
    [
      totalMemories,
      syncedMemories,
      currentCidTotal,
      currentCidSynced,
      counts.batchSize,
      counts.updatedAt,
    ].every((count) => typeof count === 'number')
  );
};

const toList = (value: unknown): string[] => (Array.isArray(value) ? value : []);

const isRecord = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Reads whatever is stored; what does not fit counts as not begun. */
export function getMemorySyncProgress(): MemorySyncProgress {
  const stored =
    readStoredJson<Partial<MemorySyncProgress> | null>(STORAGE_KEYS.MEMORY_SYNC_PROGRESS, null) ??
    {};
  return {
    convertedCids: toList(stored.convertedCids),
    syncedCids: toList(stored.syncedCids),
    status: STATUSES.find((status) => status === stored.status) ?? 'idle',
    ...(isStats(stored.syncStats) && { syncStats: stored.syncStats }),
    ...(isRecord(stored.undeleted) && { undeleted: stored.undeleted }),
  };
}

export const saveMemorySyncProgress = (progress: MemorySyncProgress): void =>
  SyncStorage.note(STORAGE_KEYS.MEMORY_SYNC_PROGRESS, JSON.stringify(progress));

function mark(list: 'convertedCids' | 'syncedCids', cid: string): void {
  const progress = getMemorySyncProgress();
  if (progress[list].includes(cid)) return;
  saveMemorySyncProgress({ ...progress, [list]: [...progress[list], cid] });
}

export const markCidConverted = (cid: string): void => mark('convertedCids', cid);
export const markCidSynced = (cid: string): void => mark('syncedCids', cid);

export const isCidConverted = (cid: string): boolean =>
  getMemorySyncProgress().convertedCids.includes(cid);
