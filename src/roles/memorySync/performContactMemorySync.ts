import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getImportedStatus } from '@/store/sync';
import { markMemoryImported } from './memoryApi';
import { getMemoryListByCid, getMemoryListMap, hasMemoryListCacheForCid } from './memoryCache';
import {
  isCidSynced,
  markCidSynced,
  saveCompletedUploadProgress,
  saveRunningUploadProgress,
} from './syncProgress';
import {
  isSyncPendingItem,
  shouldStopMemoryUpload,
  uploadConversationMemories,
  type ConversationToUpload,
} from './uploadConversationMemories';

/**
 * Uploads the memories that early app versions stored only on the device. Each account needs this
 * upload only once. Call this function only after the roles have been loaded, because the upload
 * counts as complete if there are none. Never rejects: after a failure, the next call continues the
 * upload.
 */
export async function performContactMemorySync(signal: AbortSignal): Promise<void> {
  const uploadStates = getContacts().map(getRoleUploadState);
  const conversations = uploadStates.filter((state) => state.kind === 'ready');
  const canUploadAllNow = uploadStates.every(({ kind }) => kind !== 'notPossibleYet');
  const totalMemories = countMemoriesToUpload(conversations);

  const isAlreadyUploaded = await hasAccountUploadedOlderMemories();
  if (shouldStopMemoryUpload(signal)) return;
  if (isAlreadyUploaded) {
    // The account's older memories were already uploaded, perhaps by another device.
    // `sendAllUnsentMemories` later sends memories that only this device has.
    Object.keys(getMemoryListMap()).forEach(markCidSynced);
    saveCompletedUploadProgress(totalMemories);
    return;
  }

  const syncedMemories = await uploadConversations(conversations, totalMemories, signal);
  if (shouldStopMemoryUpload(signal)) return;

  const isComplete = canUploadAllNow && conversations.every(({ cid }) => isCidSynced(cid));
  const isAccountMarked = isComplete ? await markAccountAsUploaded() : false;
  if (shouldStopMemoryUpload(signal)) return;
  // If the upload is incomplete or the server could not record its end, keep the status `syncing`,
  // so that a later call continues the upload.
  if (isAccountMarked) saveCompletedUploadProgress(totalMemories);
  else saveRunningUploadProgress({ totalMemories, syncedMemories });
}

type RoleUploadState =
  | { kind: 'nothingToUpload' }
  | ({ kind: 'ready' } & ConversationToUpload)
  /** The role or its conversation is not on the server yet. */
  | { kind: 'notPossibleYet' };

function getRoleUploadState(role: Contact): RoleUploadState {
  const { id: roleId, cid, serverId: memberId, memories, memoryList } = role;
  if (!cid) {
    const hasMemories = !!memories?.trim() || !!memoryList?.length;
    return { kind: hasMemories ? 'notPossibleYet' : 'nothingToUpload' };
  }
  // The cache contains all memories of roles with a `cid`, because `convertAllContacts` has moved
  // them there.
  if (!hasMemoryListCacheForCid(cid) || isCidSynced(cid)) return { kind: 'nothingToUpload' };
  return memberId ? { kind: 'ready', roleId, cid, memberId } : { kind: 'notPossibleYet' };
}

const countMemoriesToUpload = (conversations: ConversationToUpload[]): number =>
  conversations.flatMap(({ cid }) => getMemoryListByCid(cid).filter(isSyncPendingItem)).length;

/**
 * Uploads the memories of one conversation after another, and saves the progress. Skips
 * conversations whose upload fails. Resolves to the number of uploaded memories.
 */
async function uploadConversations(
  conversations: ConversationToUpload[],
  totalMemories: number,
  signal: AbortSignal,
): Promise<number> {
  let syncedMemories = 0;
  saveRunningUploadProgress({ totalMemories, syncedMemories });
  for (const conversation of conversations) {
    if (shouldStopMemoryUpload(signal)) break;
    const { cid } = conversation;
    const syncedBefore = syncedMemories;
    try {
      const isComplete = await uploadConversationMemories(conversation, signal, (progress) => {
        syncedMemories = syncedBefore + progress.synced;
        saveRunningUploadProgress({
          totalMemories,
          syncedMemories,
          currentCid: cid,
          currentCidTotal: progress.total,
          currentCidSynced: progress.synced,
        });
      });
      if (isComplete) markCidSynced(cid);
    } catch (error) {
      logger.error(`[memoryBatchSync] Failed to sync cid ${cid}`, error);
    }
  }
  return syncedMemories;
}

/**
 * Whether this account's memories from early app versions were already uploaded, perhaps by another
 * device.
 */
async function hasAccountUploadedOlderMemories(): Promise<boolean> {
  try {
    return (await getImportedStatus()).memoryImported === true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to get imported status', error);
    return false;
  }
}

async function markAccountAsUploaded(): Promise<boolean> {
  try {
    await markMemoryImported();
    return true;
  } catch (error) {
    logger.error('[memoryBatchSync] Failed to mark memory imported', error);
    return false;
  }
}
