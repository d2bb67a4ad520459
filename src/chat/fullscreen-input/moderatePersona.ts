import { stripSensitiveWords } from '@/ai';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';

/** `text` is the user's text, from which sensitive words may have been removed. */
export type PersonaModeration =
  | { kind: 'approved'; text: string }
  | { kind: 'refused'; text: string; reason: string }
  /** The server could not be asked. */
  | { kind: 'failed'; text: string; error: unknown };

/**
 * Sends the user's persona for a role to moderation, and removes individual sensitive words. Never
 * rejects, and shows nothing to the user.
 */
export async function moderatePersona(persona: string): Promise<PersonaModeration> {
  if (!persona.trim()) return { kind: 'approved', text: '' };
  let text = persona;
  try {
    const { isApproved, hint } = await checkText(persona, 'PERSONA_INPUT');
    if (!isApproved) {
      // The server may send null instead of an empty list.
      const sensitiveWords = hint ?? [];
      const cleanedText = stripSensitiveWords(persona, sensitiveWords);
      // Refuse the text if nothing is left. Saving an empty text would delete the user's persona.
      if (sensitiveWords.length === 0 || !cleanedText.trim()) {
        return { kind: 'refused', text: persona, reason: i18n.t('内容包含敏感词，请修改后重试') };
      }
      text = cleanedText;
    }
    const review = await reviewContent(text, 'role');
    if (review.isApproved) return { kind: 'approved', text };
    return { kind: 'refused', text, reason: i18n.t('平台倡导积极健康的环境，请修改后重试') };
  } catch (error) {
    return { kind: 'failed', text, error };
  }
}
