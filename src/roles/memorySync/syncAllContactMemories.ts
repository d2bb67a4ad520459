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
} from './pause';
import {
  getMemorySyncProgress,
  markCidSynced,
  saveMemorySyncProgress,
  type MemorySyncStats,
  type MemorySyncStatus,
} from './syncProgress';
import { isSyncPendingItem, MEMORY_BATCH_SIZE, uploadConversation } from './uploadConversation';

type Saved = Partial<MemorySyncStats> & { status?: MemorySyncStatus };

function save({ status = 'syncing', ...stats }: Saved, total: number): void {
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

async function isImportedAlready(): Promise<boolean> {
  try {
    return (await getImportedStatus()).memoryImported === true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to get imported status', error);
    return false;
  }
}

const holdsMemories = ({ memories, memoryList }: Contact): boolean =>
  !!memories?.trim() || !!memoryList?.length;

/** Whether nothing is left to upload, now or once a role is bound. */
const isUploaded = (cids: string[], contacts: Contact[]): boolean =>
  contacts.every((contact) =>
    contact.cid ? !cids.includes(contact.cid) || isCidSynced(contact.cid) : !holdsMemories(contact),
  );

async function performContactMemorySync(signal: AbortSignal): Promise<void> {
  const isStopped = () => signal.aborted || isContactMemorySyncPaused();
  const cids = Object.keys(getMemoryListMap());
  const contacts = getContacts();
  const memberIds = new Map(contacts.map(({ cid, serverId }) => [cid, serverId]));
  const isOpen = (cid: string) => !!memberIds.get(cid) && !isCidSynced(cid);
  const total = cids
    .filter(isOpen)
    .reduce((sum, cid) => sum + getMemoryListByCid(cid).filter(isSyncPendingItem).length, 0);
  let syncedMemories = 0;

  const isImported = await isImportedAlready();
  if (isStopped()) return;
  if (isImported) {
    cids.forEach(markCidSynced);
    save({ status: 'done', syncedMemories: total }, total);
    return;
  }
  save({}, total);

  for (const cid of cids) {
    if (isStopped()) return;
    if (!isOpen(cid)) continue;
    try {
      await uploadConversation({
        cid,
        memberId: memberIds.get(cid)!,
        signal,
        onProgress: (current) => {
          syncedMemories += current.justSynced;
          save(
            {
              syncedMemories,
              currentCid: cid,
              currentCidTotal: current.total,
              currentCidSynced: current.synced,
            },
            total,
          );
        },
      });
    } catch (error) {
      logger.error(`[memoryBatchSync] Failed to sync cid ${cid}`, error);
    }
  }

  if (isStopped()) return;
  if (!isUploaded(cids, contacts)) {
    save({ syncedMemories }, total);
    return;
  }
  try {
    await markMemoryImported();
    if (!signal.aborted) save({ status: 'done', syncedMemories: total }, total);
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to mark memory imported', error);
    if (!signal.aborted) save({ syncedMemories }, total);
  }
}

interface Pass {
  end: Promise<void>;
  /** What still arrives is dropped. */
  abandon: () => void;
}

let running: Pass | undefined;

/** Uploads what only the device remembers. Whoever asks while that runs waits for its end. */
export function syncAllContactMemories(signal?: AbortSignal): Promise<void> {
  if (isContactMemorySyncPaused()) return Promise.resolve();
  if (running) return running.end;
  const controller = signal ? createChildController(signal) : new AbortController();
  const pass: Pass = {
    abandon: () => controller.abort(),
    end: performContactMemorySync(controller.signal).finally(() => {
      controller.abort();
      if (running === pass) running = undefined;
    }),
  };
  running = pass;
  return pass.end;
}

/** A paused pass waits for one answer at most, and nobody waits longer for that. */
const PATIENCE = 10_000;

/** Afterwards nothing writes memories until the reason is taken back. */
export async function pauseAndDrainContactMemorySync(reason: MemorySyncPauseReason): Promise<void> {
  pauseContactMemorySync(reason);
  const pass = running;
  if (!pass) return;
  let timer: ReturnType<typeof setTimeout>;
  const patience = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, PATIENCE);
  });
  await Promise.race([pass.end.catch(() => {}), patience]);
  clearTimeout(timer!);
  pass.abandon();
  if (running === pass) running = undefined;
}
