import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getImportedStatus } from '@/store/sync';
import { isCidSynced } from '../memories/memorySyncProgress';
import { markMemoryImported } from './memoryApi';
import { getMemoryListByCid, getMemoryListMap } from './memoryCache';
import { isContactMemorySyncPaused } from './memorySyncPause';
import {
  markCidSynced,
  recordAllMemoriesUploaded,
  saveRunningUploadProgress,
} from './syncProgress';
import {
  isSyncPendingItem,
  uploadConversationMemories,
  type ConversationToUpload,
  type MemoryUploadProgress,
} from './uploadConversationMemories';

/**
 * Whether the memories of this account were already uploaded, perhaps by another device. The server
 * records this.
 */
async function hasAccountUploadedAllMemories(): Promise<boolean> {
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
 * Whether the server has all memories. False if a role has memories but no conversation, because
 * its memories cannot be uploaded yet.
 */
const areAllMemoriesUploaded = (cids: string[], contacts: Contact[]): boolean =>
  contacts.every((contact) => {
    if (!contact.cid) return !hasLocalMemories(contact);
    return !cids.includes(contact.cid) || isCidSynced(contact.cid);
  });

const shouldStopUpload = (signal: AbortSignal): boolean =>
  signal.aborted || isContactMemorySyncPaused();

function findConversationsToUpload(cids: string[], contacts: Contact[]): ConversationToUpload[] {
  const memberIds = new Map(contacts.map(({ cid, serverId }) => [cid, serverId]));
  return cids.flatMap((cid) => {
    const memberId = memberIds.get(cid);
    return memberId && !isCidSynced(cid) ? { cid, memberId } : [];
  });
}

/**
 * Uploads the memories of one conversation after another, and saves the progress. Skips
 * conversations whose upload fails. Resolves to the number of uploaded memories.
 */
async function uploadMemoriesOfConversations(
  conversations: ConversationToUpload[],
  totalMemories: number,
  signal: AbortSignal,
): Promise<number> {
  let syncedMemories = 0;
  for (const { cid, memberId } of conversations) {
    if (shouldStopUpload(signal)) break;
    const syncedBefore = syncedMemories;
    const onProgress = (current: MemoryUploadProgress) => {
      syncedMemories = syncedBefore + current.synced;
      saveRunningUploadProgress({
        totalMemories,
        syncedMemories,
        currentCid: cid,
        currentCidTotal: current.total,
        currentCidSynced: current.synced,
      });
    };
    try {
      await uploadConversationMemories({ cid, memberId, signal, onProgress });
    } catch (error) {
      logger.error(`[memoryBatchSync] Failed to sync cid ${cid}`, error);
    }
  }
  return syncedMemories;
}

/** Records on the server that all memories are uploaded. Resolves to whether this succeeded. */
async function setMemoriesUploadedFlagOnServer(): Promise<boolean> {
  try {
    await markMemoryImported();
    return true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to mark memory imported', error);
    return false;
  }
}

const countMemoriesToUpload = (conversations: ConversationToUpload[]): number =>
  conversations.reduce(
    (sum, { cid }) => sum + getMemoryListByCid(cid).filter(isSyncPendingItem).length,
    0,
  );

/**
 * Uploads the memories that only this device has, one conversation after another. When all memories
 * are uploaded, records this on the server and on this device. If an upload has failed, the next
 * call continues with the remaining memories. Never rejects.
 */
export async function performContactMemorySync(signal: AbortSignal): Promise<void> {
  // Read these lists only once. If a role gets a conversation during the upload, its memories are
  // not part of the upload, but a newer list would count them as uploaded.
  const cids = Object.keys(getMemoryListMap());
  const contacts = getContacts();
  const conversations = findConversationsToUpload(cids, contacts);
  const totalMemories = countMemoriesToUpload(conversations);

  const isUploadedElsewhere = await hasAccountUploadedAllMemories();
  if (shouldStopUpload(signal)) return;
  if (isUploadedElsewhere) {
    cids.forEach(markCidSynced);
    recordAllMemoriesUploaded(totalMemories);
    return;
  }

  saveRunningUploadProgress({ totalMemories, syncedMemories: 0 });
  const syncedMemories = await uploadMemoriesOfConversations(conversations, totalMemories, signal);
  if (shouldStopUpload(signal)) return;

  let isRecorded = false;
  if (areAllMemoriesUploaded(cids, contacts)) isRecorded = await setMemoriesUploadedFlagOnServer();
  if (signal.aborted) return;
  // If the upload is incomplete or could not be recorded on the server, keep the status `syncing`,
  // so that a later call continues the upload.
  if (isRecorded) recordAllMemoriesUploaded(totalMemories);
  else saveRunningUploadProgress({ totalMemories, syncedMemories });
}
