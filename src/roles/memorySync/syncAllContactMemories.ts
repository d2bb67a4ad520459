import { logger } from '@/core/diagnostics';
import { createChildController } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getImportedStatus } from '@/store/sync';
import { isCidSynced } from '../memories/memorySyncProgress';
import { markMemoryImported } from './memoryApi';
import { getMemoryListByCid, getMemoryListMap } from './memoryCache';
import {
  isContactMemorySyncPaused,
  pauseContactMemorySync,
  type MemorySyncPauseReason,
} from './memorySyncPause';
import {
  getMemorySyncProgress,
  markCidSynced,
  saveMemorySyncProgress,
  type MemorySyncStats,
  type MemorySyncStatus,
} from './syncProgress';
import {
  isSyncPendingItem,
  MEMORY_BATCH_SIZE,
  uploadConversation,
  type ConversationUploadProgress,
} from './uploadConversation';

type UploadProgressUpdate = Partial<MemorySyncStats> & { status?: MemorySyncStatus };

function saveUploadProgress(
  { status = 'syncing', ...stats }: UploadProgressUpdate,
  total: number,
): void {
  saveMemorySyncProgress({
    ...getMemorySyncProgress(),
    status,
    syncStats: {
      totalMemories: total,
      syncedMemories: 0,
      currentCid: null,
      currentCidTotal: 0,
      currentCidSynced: 0,
      batchSize: MEMORY_BATCH_SIZE,
      updatedAt: Date.now(),
      ...stats,
    },
  });
}

/**
 * Whether the memories of this account have already been uploaded, perhaps by another device. The
 * server records this.
 */
async function fetchIsImported(): Promise<boolean> {
  try {
    return (await getImportedStatus()).memoryImported === true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to get imported status', error);
    return false;
  }
}

const hasLocalMemories = ({ memories, memoryList }: Contact): boolean =>
  !!memories?.trim() || !!memoryList?.length;

/**
 * Whether the server has all memories. The memories of a role without a conversation cannot be
 * uploaded yet, so such a role must not have any.
 */
const isEverythingUploaded = (cids: string[], contacts: Contact[]): boolean =>
  contacts.every((contact) => {
    if (!contact.cid) return !hasLocalMemories(contact);
    return !cids.includes(contact.cid) || isCidSynced(contact.cid);
  });

const shouldStopUpload = (signal: AbortSignal): boolean =>
  signal.aborted || isContactMemorySyncPaused();

/**
 * Uploads the memories of one conversation after another, and saves the progress. Skips
 * conversations whose upload fails. Resolves to the number of uploaded memories.
 */
async function uploadConversations(
  cids: string[],
  memberIds: Map<string | undefined, string | undefined>,
  total: number,
  signal: AbortSignal,
): Promise<number> {
  let syncedMemories = 0;
  for (const cid of cids) {
    if (shouldStopUpload(signal)) break;
    const memberId = memberIds.get(cid);
    if (!memberId || isCidSynced(cid)) continue;
    const onProgress = (current: ConversationUploadProgress) => {
      syncedMemories += current.justSynced;
      const currentStats = { currentCidTotal: current.total, currentCidSynced: current.synced };
      saveUploadProgress({ syncedMemories, currentCid: cid, ...currentStats }, total);
    };
    try {
      await uploadConversation({ cid, memberId, signal, onProgress });
    } catch (error) {
      logger.error(`[memoryBatchSync] Failed to sync cid ${cid}`, error);
    }
  }
  return syncedMemories;
}

/**
 * Uploads the memories of all conversations. When all memories are uploaded, records this on the
 * server and on this device. If an upload has failed, the next call continues with the remaining
 * memories.
 */
async function performContactMemorySync(signal: AbortSignal): Promise<void> {
  const cids = Object.keys(getMemoryListMap());
  const contacts = getContacts();
  const memberIds = new Map(contacts.map(({ cid, serverId }) => [cid, serverId]));
  const total = cids
    .filter((cid) => memberIds.get(cid) && !isCidSynced(cid))
    .reduce((sum, cid) => sum + getMemoryListByCid(cid).filter(isSyncPendingItem).length, 0);

  const isImported = await fetchIsImported();
  if (shouldStopUpload(signal)) return;
  if (isImported) {
    cids.forEach(markCidSynced);
    saveUploadProgress({ status: 'done', syncedMemories: total }, total);
    return;
  }
  saveUploadProgress({}, total);

  const syncedMemories = await uploadConversations(cids, memberIds, total, signal);
  if (shouldStopUpload(signal)) return;
  if (!isEverythingUploaded(cids, contacts)) {
    saveUploadProgress({ syncedMemories }, total);
    return;
  }
  try {
    await markMemoryImported();
    if (!signal.aborted) saveUploadProgress({ status: 'done', syncedMemories: total }, total);
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to mark memory imported', error);
    if (!signal.aborted) saveUploadProgress({ syncedMemories }, total);
  }
}

interface RunningUpload {
  /** Settles when the upload has ended. */
  end: Promise<void>;
  /** Stops the upload. Responses that arrive later are ignored. */
  abort: () => void;
}

/** The upload in progress. The app never runs more than one upload. */
let runningUpload: RunningUpload | undefined;

/**
 * Uploads the memories that only this device has. If an upload is already running, returns its
 * promise instead of starting another one.
 */
export function syncAllContactMemories(signal?: AbortSignal): Promise<void> {
  if (isContactMemorySyncPaused()) return Promise.resolve();
  if (runningUpload) return runningUpload.end;
  const controller = signal ? createChildController(signal) : new AbortController();
  const sync: RunningUpload = {
    abort: () => controller.abort(),
    end: performContactMemorySync(controller.signal).finally(() => {
      controller.abort();
      if (runningUpload === sync) runningUpload = undefined;
    }),
  };
  runningUpload = sync;
  return sync.end;
}

/** The max time to wait for the upload request in flight before a pause begins, in milliseconds. */
const PAUSE_TIMEOUT_MS = 10_000;

/**
 * Pauses the upload and waits until it has stopped, or until a timeout. Never rejects. Afterwards,
 * no upload changes the memories on the device until `resumeContactMemorySync` is called with the
 * same reason.
 */
export async function pauseAndDrainContactMemorySync(reason: MemorySyncPauseReason): Promise<void> {
  pauseContactMemorySync(reason);
  const sync = runningUpload;
  if (!sync) return;
  await new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, PAUSE_TIMEOUT_MS);
    const finish = () => {
      clearTimeout(timer);
      resolve();
    };
    sync.end.then(finish, finish);
  });
  sync.abort();
  if (runningUpload === sync) runningUpload = undefined;
}
