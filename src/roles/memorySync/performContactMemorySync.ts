import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getImportedStatus } from '@/store/sync';
import { markMemoryImported } from './memoryApi';
import { getMemoryListByCid, getMemoryListMap } from './memoryCache';
import { isContactMemorySyncPaused } from './memorySyncPause';
import {
  isCidSynced,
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
 * Whether the older memories of this account were already uploaded, perhaps by another device. The
 * server records this.
 */
async function hasAccountUploadedOlderMemories(): Promise<boolean> {
  try {
    return (await getImportedStatus()).memoryImported === true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to get imported status', error);
    return false;
  }
}

/** Records on the server that the upload is complete. Resolves to whether this has succeeded. */
async function setUploadedFlagOnServer(): Promise<boolean> {
  try {
    await markMemoryImported();
    return true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to mark memory imported', error);
    return false;
  }
}

const hasLocalMemories = ({ memories, memoryList }: Contact): boolean =>
  !!memories?.trim() || !!memoryList?.length;

/**
 * Whether the upload of all conversations is complete. False if a role has memories but no
 * conversation, because its memories cannot be uploaded yet.
 */
const areAllConversationsUploaded = (cids: string[], contacts: Contact[]): boolean =>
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

const countMemoriesToUpload = (conversations: ConversationToUpload[]): number =>
  conversations.reduce(
    (sum, { cid }) => sum + getMemoryListByCid(cid).filter(isSyncPendingItem).length,
    0,
  );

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
  for (const conversation of conversations) {
    if (shouldStopUpload(signal)) break;
    const { cid } = conversation;
    const syncedBefore = syncedMemories;
    const saveProgress = ({ total, synced }: MemoryUploadProgress): void => {
      syncedMemories = syncedBefore + synced;
      saveRunningUploadProgress({
        totalMemories,
        syncedMemories,
        currentCid: cid,
        currentCidTotal: total,
        currentCidSynced: synced,
      });
    };
    try {
      const isComplete = await uploadConversationMemories(conversation, signal, saveProgress);
      if (isComplete && !signal.aborted) markCidSynced(cid);
    } catch (error) {
      logger.error(`[memoryBatchSync] Failed to sync cid ${cid}`, error);
    }
  }
  return syncedMemories;
}

/**
 * Uploads the older memories, which early app versions stored only on the device. Each account needs
 * this upload once, and its completion is recorded on the server and on this device. If a part of
 * the upload fails, the next call continues with the remaining memories. Never rejects.
 */
export async function performContactMemorySync(signal: AbortSignal): Promise<void> {
  // Also use these lists for the check at the end. The upload skips the memories of roles that have
  // no conversation yet, and the check must then find the upload incomplete. In newer lists, such a
  // role may have a conversation, and the check could miss its memories.
  const cids = Object.keys(getMemoryListMap());
  const contacts = getContacts();
  const conversations = findConversationsToUpload(cids, contacts);
  const totalMemories = countMemoriesToUpload(conversations);

  const isUploadedElsewhere = await hasAccountUploadedOlderMemories();
  if (shouldStopUpload(signal)) return;
  if (isUploadedElsewhere) {
    // The account needs this upload only once, so mark it as complete on this device, too. If the
    // server still lacks memories of this device, `sendAllUnsentMemories` sends them afterwards.
    cids.forEach(markCidSynced);
    recordAllMemoriesUploaded(totalMemories);
    return;
  }

  saveRunningUploadProgress({ totalMemories, syncedMemories: 0 });
  const syncedMemories = await uploadMemoriesOfConversations(conversations, totalMemories, signal);
  if (shouldStopUpload(signal)) return;

  let isRecorded = false;
  if (areAllConversationsUploaded(cids, contacts)) isRecorded = await setUploadedFlagOnServer();
  if (signal.aborted) return;
  // If the upload is incomplete or could not be recorded on the server, keep the status `syncing`,
  // so that a later call continues the upload.
  if (isRecorded) recordAllMemoriesUploaded(totalMemories);
  else saveRunningUploadProgress({ totalMemories, syncedMemories });
}
