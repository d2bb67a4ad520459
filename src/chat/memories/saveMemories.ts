import { stripSensitiveWords } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { memoryListToMemories } from '@/roles/memories';
import {
  getRoleMemories,
  recordDeletedMemoryIds,
  sendMemoryChanges,
  storeRoleMemories,
  updateMemoriesAcceptedByServer,
} from '@/roles/memorySync';
import {
  createMemoryEditState,
  trimTextsAndRemoveBlankMemories,
  type MemoryEditState,
} from './memoryEditing';
import { planMemorySave, type MemorySavePlan } from './planMemorySave';

/**
 * The outcome of saving memories:
 * - "refused": moderation has refused the texts, and the user has seen an error. Nothing is saved.
 * - "cancelled": the role was deleted, or the user has signed out. The changes do not matter any
 *   more, whether or not they were stored.
 * - "saved": all changes are stored on the device and on the server, but without the sensitive words
 *   that moderation has named.
 * - "partlySaved": like "saved", but the server lacks `failureCount` of the changes. `editing` still
 *   contains them, so that the next save sends them again.
 */
export type SaveMemoriesResult =
  | { kind: 'refused' }
  | { kind: 'cancelled' }
  | { kind: 'saved' }
  | { kind: 'partlySaved'; editing: MemoryEditState; failureCount: number };

/**
 * Sends the memories to moderation, and removes the sensitive words that it names. If moderation
 * refuses the texts without naming any words, shows an error and resolves to undefined.
 */
async function moderateMemories(editing: MemoryEditState): Promise<MemoryEditState | undefined> {
  const text = memoryListToMemories(editing.rows);
  if (!text) return editing;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return editing;
  if (hint?.length)
    return trimTextsAndRemoveBlankMemories(editing, (words) => stripSensitiveWords(words, hint));
  toast.error(i18n.t('记忆包含敏感词，请修改后重试'));
  return undefined;
}

function storeMemoriesOnDevice(role: Contact, { list, deletedMemories }: MemorySavePlan): void {
  storeRoleMemories(role, list);
  if (!role.cid) return;
  const deletedIds = deletedMemories.flatMap(({ clientMemoryId }) => clientMemoryId ?? []);
  recordDeletedMemoryIds(role.cid, deletedIds);
}

/**
 * Saves the user's changes to a role's memories, first on the device and then on the server.
 * Rejects if moderation is unavailable. Nothing is saved in that case.
 */
export async function saveMemories(
  roleId: string,
  editing: MemoryEditState,
): Promise<SaveMemoriesResult> {
  const signal = getSessionSignal();
  const checked = await moderateMemories(trimTextsAndRemoveBlankMemories(editing));
  if (!checked) return { kind: 'refused' };
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role || signal.aborted) return { kind: 'cancelled' };

  const plan = planMemorySave(checked, getRoleMemories(role));
  storeMemoriesOnDevice(role, plan);
  const result = await sendMemoryChanges(role.id, () => plan);
  if (!result) return { kind: 'cancelled' };
  const { failureCount } = result;
  if (failureCount === 0) return { kind: 'saved' };
  // The server lacks some of the changes. Return a new state for the editor that still contains
  // them, so that the next save sends them again. `removed` contains the memories that the server
  // must still delete.
  const list = updateMemoriesAcceptedByServer(plan.list, result.acceptedMemories);
  const unfinished = { ...createMemoryEditState(list), removed: result.undeleted };
  return { kind: 'partlySaved', editing: unfinished, failureCount };
}
