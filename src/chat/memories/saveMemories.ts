import { stripSensitiveWords } from '@/ai';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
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
 * "saved" means that the device has stored the changes. `failureCount` is the number of changes
 * that could not be sent to the server. Continue with `editing`, so that the next save sends these
 * changes again.
 */
export type SaveMemoriesResult =
  { kind: 'saved'; failureCount: number; editing: MemoryEditState } | { kind: 'notSaved' };

/**
 * Saves the user's changes to a role's memories, first on the device and then on the server. Shows
 * the outcome or the error as a toast. Never rejects.
 */
export async function saveMemories(
  roleId: string,
  editing: MemoryEditState,
): Promise<SaveMemoriesResult> {
  try {
    const result = await moderateAndSave(roleId, editing);
    if (result.kind === 'saved') showSavedToast(result.failureCount);
    return result;
  } catch (error) {
    showErrorToast(error, i18n.t('保存失败,请稍后重试'));
    return { kind: 'notSaved' };
  }
}

/** Tells the user that the changes are saved, and how many of them have not reached the server. */
function showSavedToast(failureCount: number): void {
  // Use the same toast id as the API client, so that this toast replaces the error toasts of the
  // individual requests.
  if (failureCount === 0) {
    toast.success(i18n.t('记忆已保存'), API_ERROR_TOAST);
  } else {
    const text = i18n.t('已保存到本地，{{count}}条记忆同步失败', { count: failureCount });
    toast.error(text, API_ERROR_TOAST);
  }
}

async function moderateAndSave(
  roleId: string,
  editing: MemoryEditState,
): Promise<SaveMemoriesResult> {
  const signal = getSessionSignal();
  const approved = await cleanAndModerateMemories(editing);
  const role = getContacts().find(({ id }) => id === roleId);
  if (!approved || !role || signal.aborted) return { kind: 'notSaved' };

  const plan = planMemorySave(approved, getRoleMemories(role));
  storeMemoriesOnDevice(role, plan);
  // Do not create another plan in the callback. It would give new memories other ids than the
  // device has stored, which would lead to duplicates on the server.
  const result = await sendMemoryChanges(roleId, () => plan);
  // The user has signed out, or the role was deleted in the meantime.
  if (!result) return { kind: 'notSaved' };
  const { memoriesOnServer, undeleted, failureCount } = result;
  const list = updateMemoriesAcceptedByServer(plan.list, memoriesOnServer);
  // `removed` contains the memories that the server must still delete.
  return {
    kind: 'saved',
    failureCount,
    editing: { ...createMemoryEditState(list), removed: undeleted },
  };
}

/**
 * Removes blank memories, and the sensitive words that moderation finds in the other memories. If
 * moderation refuses the texts without naming any words, shows an error and resolves to undefined.
 */
async function cleanAndModerateMemories(
  editing: MemoryEditState,
): Promise<MemoryEditState | undefined> {
  const trimmed = trimTextsAndRemoveBlankMemories(editing);
  const allTexts = memoryListToMemories(trimmed.rows);
  if (!allTexts) return trimmed;
  const { isApproved, hint } = await checkText(allTexts, 'PERSONA_INPUT');
  if (isApproved) return trimmed;
  if (hint?.length) {
    return trimTextsAndRemoveBlankMemories(trimmed, (text) => stripSensitiveWords(text, hint));
  }
  toast.error(i18n.t('记忆包含敏感词，请修改后重试'));
  return undefined;
}

function storeMemoriesOnDevice(role: Contact, { list, deletedMemories }: MemorySavePlan): void {
  storeRoleMemories(role, list);
  if (!role.cid) return;
  const deletedIds = deletedMemories.flatMap(({ clientMemoryId }) => clientMemoryId ?? []);
  recordDeletedMemoryIds(role.cid, deletedIds);
}
