import { stripSensitiveWords } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { memoryListToMemories } from '@/roles/memories';
import {
  getCurrentMemoryList,
  mergeAcceptedMemories,
  recordDeletedMemoryIds,
  sendMemoryChanges,
  storeMemoryList,
} from '@/roles/memorySync';
import { cleanMemories, type MemoryEditing } from './memoryEditing';
import { planSave } from './planSave';

/**
 * The result of saving memories:
 * - "refused": moderation has refused the texts, and the user has seen that. Nothing is saved.
 * - "cancelled": the role was deleted or the user has signed out.
 * - "saved": the device and the server have all changes.
 * - "partlySaved": the device has all changes. The server lacks `failureCount` of them, which stay
 *   in `editing` for the next save.
 */
export type SaveResult =
  | { kind: 'refused' }
  | { kind: 'cancelled' }
  | { kind: 'saved' }
  | { kind: 'partlySaved'; editing: MemoryEditing; failureCount: number };

/**
 * Has the memories moderated, and removes the sensitive words that moderation names. Resolves to
 * undefined if the texts are refused without naming any words. The user then sees an error.
 */
async function checkMemories(editing: MemoryEditing): Promise<MemoryEditing | undefined> {
  const text = memoryListToMemories(editing.rows);
  if (!text) return editing;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return editing;
  if (hint?.length) return cleanMemories(editing, (words) => stripSensitiveWords(words, hint));
  toast.error(i18n.t('记忆包含敏感词，请修改后重试'));
  return undefined;
}

/**
 * Saves the user's changes to a role's memories, first on the device and then on the server.
 * Rejects if moderation cannot be reached. Nothing is saved then.
 */
export async function saveMemories(roleId: string, editing: MemoryEditing): Promise<SaveResult> {
  const signal = getSessionSignal();
  const checked = await checkMemories(cleanMemories(editing));
  if (!checked) return { kind: 'refused' };
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role || signal.aborted) return { kind: 'cancelled' };

  const plan = planSave(checked, getCurrentMemoryList(role));
  storeMemoryList(role, plan.list);
  if (role.cid) {
    const ids = plan.deletedMemories.flatMap(({ clientMemoryId }) => clientMemoryId ?? []);
    recordDeletedMemoryIds(role.cid, ids);
  }

  const result = await sendMemoryChanges(role, () => plan);
  if (!result) return { kind: 'cancelled' };
  const { failureCount } = result;
  if (failureCount === 0) return { kind: 'saved' };
  // Use the same rows as the new baseline. They are stored on the device, so leaving the screen
  // loses nothing.
  const rows = mergeAcceptedMemories(plan.list, result.acceptedMemories);
  return {
    kind: 'partlySaved',
    editing: { rows, baseline: rows, removed: result.undeleted },
    failureCount,
  };
}
