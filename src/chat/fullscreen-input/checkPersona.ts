import { stripSensitiveWords } from '@/ai';
import { tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';
import { MODAL_TOAST, toast } from '@/platform/toast';

/**
 * Has what the user says of themselves checked. Words that are objected to are taken out, which
 * `onClean` hears of. Answers the text that may be kept, or null when it was refused.
 */
export async function checkPersona(
  text: string,
  onClean: (text: string) => void,
): Promise<string | null> {
  const refuse = (reason: string) => {
    toast.error(i18n.t(reason), { providerKey: MODAL_TOAST });
    return null;
  };
  if (!text.trim()) return '';
  try {
    const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
    if (!isApproved && !hint?.length) return refuse('内容包含敏感词，请修改后重试');
    const allowed = isApproved ? text : stripSensitiveWords(text, hint);
    if (allowed !== text) onClean(allowed);
    if (!allowed.trim()) return '';
    const review = await reviewContent(allowed, 'role');
    return review.isApproved ? allowed : refuse('平台倡导积极健康的环境，请修改后重试');
  } catch (error) {
    tellOnce(error, i18n.t('审核失败，请稍后重试'), { providerKey: MODAL_TOAST });
    return null;
  }
}
