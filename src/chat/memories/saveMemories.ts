import { stripSensitiveWords } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { memoryListToMemories } from '@/roles/memories';
import {
  getStoredMemoryList,
  noteDeletedMemories,
  sendMemories,
  storeMemoryList,
  takeAnswers,
} from '@/roles/memorySync';
import { cleanMemories, type MemoryEditing } from './memoryEditing';
import { planSave } from './planSave';

interface SaveResult {
  /** How the editing goes on where something has failed. */
  editing: MemoryEditing;
  failureCount: number;
}

/** Takes sensitive words out. Nothing when the texts were refused for no word in particular. */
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
 * Saves what the user has done to a role's memories: here first, then on the server. Answers
 * nothing when nothing was saved, or when nobody is there any more to hear of it.
 */
export async function saveMemories(
  roleId: string,
  editing: MemoryEditing,
): Promise<SaveResult | undefined> {
  const signal = getSessionSignal();
  const checked = await checkMemories(cleanMemories(editing));
  const role = getContacts().find(({ id }) => id === roleId);
  if (!checked || !role || signal.aborted) return undefined;
  const plan = planSave(checked, getStoredMemoryList(role));
  storeMemoryList(role, plan.list);
  if (role.cid) {
    const ids = plan.deletions.flatMap(({ clientMemoryId }) => clientMemoryId ?? []);
    noteDeletedMemories(role.cid, ids);
  }

  const result = await sendMemories(role, () => plan);
  if (!result) return undefined;
  // All of it is kept here and will be sent again, so nothing is left to discard.
  const rows = takeAnswers(plan.list, result.answers);
  return {
    editing: { rows, baseline: rows, removed: result.undeleted },
    failureCount: result.failureCount,
  };
}
