import { stripSensitiveWords } from '@/ai';
import { i18n } from '@/core/i18n';
import { checkText, reviewContent } from '@/core/moderation';

/** `text` is the user's text, from which sensitive words may have been removed. */
export type PersonaModeration =
  | { kind: 'approved'; text: string }
  | { kind: 'refused'; text: string; reason: string }
  /** The text could not be checked. */
  | { kind: 'failed'; text: string; error: unknown };

/**
 * Sends the user's persona to moderation, and removes sensitive words. Never rejects: the caller
 * must show refusals and errors to the user.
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
      // Refuse the text if the server lists no words to remove, or if nothing is left without these
      // words. Saving an empty text would delete the user's persona.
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
