import { stripSensitiveWords } from '@/ai';
import { getSessionGeneration } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { memoryListToMemories } from '@/roles/memories';
import { cleanMemories, type MemoryEditing } from './memoryEditing';
import { planSave } from './planSave';
import { sendPlan, takeAnswers } from './sendPlan';
import { getStoredMemoryList, storeMemoryList } from './storeMemoryList';

export interface SaveResult {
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
  const session = getSessionGeneration();
  const findRole = () =>
    session === getSessionGeneration() ? getContacts().find(({ id }) => id === roleId) : undefined;

  const checked = await checkMemories(cleanMemories(editing));
  const role = findRole();
  if (!checked || !role) return undefined;
  const plan = planSave(checked, getStoredMemoryList(role));
  storeMemoryList(role, plan.list);

  const { answers, undeleted, failureCount } = await sendPlan(plan, role);
  const current = findRole();
  if (!current) return undefined;
  // The role may have come to remember more during the requests.
  storeMemoryList(current, takeAnswers(getStoredMemoryList(current), answers));
  return {
    editing: {
      rows: takeAnswers(plan.list, answers),
      baseline: editing.baseline,
      removed: undeleted,
    },
    failureCount,
  };
}
