import { readStoredJson, STORAGE_KEYS, SyncStorage } from '@/core/state';

export const MEMORY_BATCH_SIZE = 100;

const MEMORY_SYNC_STATUSES = ['idle', 'converting', 'syncing', 'done'] as const;

export type MemorySyncStatus = (typeof MEMORY_SYNC_STATUSES)[number];

export interface MemorySyncStats {
  totalMemories: number;
  syncedMemories: number;
  /** The conversation that is being uploaded. */
  currentCid: string | null;
  currentCidTotal: number;
  currentCidSynced: number;
  batchSize: number;
  updatedAt: number;
}

export interface MemorySyncProgress {
  /**
   * Conversations whose memories were copied from the role's record to the cache. Early app
   * versions stored memories only in the record.
   */
  convertedCids: string[];
  /** Conversations whose memories have all been uploaded. */
  syncedCids: string[];
  status: MemorySyncStatus;
  syncStats?: MemorySyncStats;
  /**
   * The client ids of memories that were deleted on this device, but not on the server yet. The
   * keys are the ids of the conversations (`cid`).
   */
  undeleted?: Record<string, string[]>;
}

const isMemorySyncStats = (value: unknown): value is MemorySyncStats => {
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

const toArrayOrEmpty = (value: unknown): string[] => (Array.isArray(value) ? value : []);

const isPlainObject = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Reads the stored progress. Invalid values count as missing. */
export function getMemorySyncProgress(): MemorySyncProgress {
  const stored =
    readStoredJson<Partial<MemorySyncProgress> | null>(STORAGE_KEYS.MEMORY_SYNC_PROGRESS, null) ??
    {};
  return {
    convertedCids: toArrayOrEmpty(stored.convertedCids),
    syncedCids: toArrayOrEmpty(stored.syncedCids),
    status: MEMORY_SYNC_STATUSES.find((status) => status === stored.status) ?? 'idle',
    syncStats: isMemorySyncStats(stored.syncStats) ? stored.syncStats : undefined,
    undeleted: isPlainObject(stored.undeleted) ? stored.undeleted : undefined,
  };
}

export const saveMemorySyncProgress = (progress: MemorySyncProgress): void =>
  SyncStorage.trySetItem(STORAGE_KEYS.MEMORY_SYNC_PROGRESS, JSON.stringify(progress));

/**
 * The total number of memories to upload, and the number of memories that are already uploaded. The
 * optional fields describe the conversation that is being uploaded.
 */
type MemoryUploadCounts = Pick<MemorySyncStats, 'totalMemories' | 'syncedMemories'> &
  Partial<Pick<MemorySyncStats, 'currentCid' | 'currentCidTotal' | 'currentCidSynced'>>;

function saveUploadProgress(status: MemorySyncStatus, counts: MemoryUploadCounts): void {
  saveMemorySyncProgress({
    ...getMemorySyncProgress(),
    status,
    syncStats: {
      currentCid: null,
      currentCidTotal: 0,
      currentCidSynced: 0,
      batchSize: MEMORY_BATCH_SIZE,
      updatedAt: Date.now(),
      ...counts,
    },
  });
}

export const saveRunningUploadProgress = (counts: MemoryUploadCounts): void =>
  saveUploadProgress('syncing', counts);

/** Records that all memories are on the server, so that this device never uploads them again. */
export const saveCompletedUploadProgress = (totalMemories: number): void =>
  saveUploadProgress('done', { totalMemories, syncedMemories: totalMemories });

function addConversationToProgress(list: 'convertedCids' | 'syncedCids', cid: string): void {
  const progress = getMemorySyncProgress();
  if (progress[list].includes(cid)) return;
  saveMemorySyncProgress({ ...progress, [list]: [...progress[list], cid] });
}

/**
 * Records that a conversation's memories were moved out of the role's record, where earlier app
 * versions stored them. They are moved only once.
 */
export const markCidConverted = (cid: string): void =>
  addConversationToProgress('convertedCids', cid);

/**
 * Whether a conversation's memories were moved to the cache. Earlier app versions stored the
 * memories in the role's record.
 */
export const isCidConverted = (cid: string): boolean =>
  getMemorySyncProgress().convertedCids.includes(cid);

export const markCidSynced = (cid: string): void => addConversationToProgress('syncedCids', cid);

/** Whether all memories of the conversation with the id `cid` have been uploaded. */
export const isCidSynced = (cid: string): boolean =>
  getMemorySyncProgress().syncedCids.includes(cid);
