import { stripSensitiveWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import {
  getNamesOfClearedTextFields,
  updateContactToServer,
  type UpdatedContactResult,
} from '@/roles/contacts';

const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };

interface ModeratedPersona {
  isApproved: boolean;
  /** The user's text without the sensitive words that were found. Can be empty. */
  text: string;
}

function refusePersona(text: string, reason: string): ModeratedPersona {
  toast.error(i18n.t(reason), MODAL_TOAST_OPTIONS);
  return { isApproved: false, text };
}

/**
 * Sends the user's persona for a role to moderation, which can remove sensitive words. If the text
 * is refused or the check fails, shows a toast. Never rejects.
 */
export async function moderateUserPersona(persona: string): Promise<ModeratedPersona> {
  let text = persona;
  try {
    if (!text.trim()) return { isApproved: true, text: '' };
    const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
    if (!isApproved) {
      if (!hint?.length) return refusePersona(text, '内容包含敏感词，请修改后重试');
      text = stripSensitiveWords(text, hint);
    }
    if (!text.trim()) return { isApproved: true, text: '' };

    const review = await reviewContent(text, 'role');
    if (!review.isApproved) return refusePersona(text, '平台倡导积极健康的环境，请修改后重试');
    return { isApproved: true, text };
  } catch (error) {
    showErrorToast(error, i18n.t('审核失败，请稍后重试'), MODAL_TOAST_OPTIONS);
    return { isApproved: false, text };
  }
}

/**
 * Saves the user's persona for a role on the server. The persona describes the user to this role.
 * An empty text deletes it. Never rejects.
 */
export function saveUserPersona(
  serverId: string | undefined,
  myPersona: string,
): Promise<UpdatedContactResult> {
  const updateInfo = { myPersona };
  const emptied = getNamesOfClearedTextFields(updateInfo);
  return updateContactToServer({ serverId, updateInfo, emptied });
}
