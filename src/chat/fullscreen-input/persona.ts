import { stripSensitiveWords } from '@/ai';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { updateContactToServer, type UpdatedContactResult } from '@/roles/contacts';

const showRefusalToast = (reason: string) =>
  toast.error(i18n.t(reason), { providerKey: MODAL_TOAST_PROVIDER_KEY });

/**
 * Resolves to the text without sensitive words. Resolves to null if the text is refused as a whole.
 */
async function removeSensitiveWords(text: string): Promise<string | null> {
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return text;
  return hint?.length ? stripSensitiveWords(text, hint) : null;
}

/**
 * Sends the user's persona for a role to moderation. Resolves to the approved text, or to null if
 * the text is refused or the check fails. If sensitive words were removed, calls `onTextCleaned`
 * with the remaining text. Never rejects.
 */
export async function moderateUserPersona(
  text: string,
  onTextCleaned: (text: string) => void,
): Promise<string | null> {
  if (!text.trim()) return '';
  try {
    const cleanText = await removeSensitiveWords(text);
    if (cleanText === null) {
      showRefusalToast('内容包含敏感词，请修改后重试');
      return null;
    }
    if (cleanText !== text) onTextCleaned(cleanText);
    if (!cleanText.trim()) return '';

    const review = await reviewContent(cleanText, 'role');
    if (!review.isApproved) {
      showRefusalToast('平台倡导积极健康的环境，请修改后重试');
      return null;
    }
    return cleanText;
  } catch (error) {
    showErrorToast(error, i18n.t('审核失败，请稍后重试'), {
      providerKey: MODAL_TOAST_PROVIDER_KEY,
    });
    return null;
  }
}

/**
 * Saves the user's persona for a role on the server. The persona describes the user to this role.
 */
export const saveUserPersona = (
  serverId: string | undefined,
  myPersona: string,
): Promise<UpdatedContactResult> =>
  updateContactToServer({
    serverId,
    updateInfo: { myPersona },
    // Updates skip empty texts unless `emptied` contains the name of the field. Without this entry,
    // the server would keep the old persona.
    emptied: myPersona ? [] : ['myPersona'],
  });
