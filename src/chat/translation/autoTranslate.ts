import { DEFAULT_REPLY_LANGUAGE_CODE } from '@/ai';
import { atomStore, configAtom, messageTranslationsAtom, translationStateAtom } from '@/core/state';
import type { LocalMessage } from '@/model';
import { detectLanguage } from './detectLanguage';
import { extractTextToTranslate } from './extractTextToTranslate';
import { executeTranslate } from './messageTranslations';

export interface AutoTranslateOptions {
  /**
   * The code of the language in which the role writes. Defaults to "zh-TW", the language of roles
   * without a language setting.
   */
  roleLanguage?: string;
  /**
   * Whether to ignore `roleLanguage`, and detect the language of each message. Used in groups,
   * where each role can have its own language.
   */
  detectSourceLanguage?: boolean;
}

/**
 * Translates a new message from a role in the background. Does nothing if automatic translation is
 * off or the message is already in the user's language.
 */
export function autoTranslate(
  { id, role, content }: Pick<LocalMessage, 'id' | 'role' | 'content'>,
  {
    roleLanguage = DEFAULT_REPLY_LANGUAGE_CODE,
    detectSourceLanguage = false,
  }: AutoTranslateOptions = {},
): void {
  const { autoTranslate: isEnabled, translateLanguage } = atomStore.get(configAtom);
  if (!isEnabled || !translateLanguage || role !== 'assistant') return;
  const text = extractTextToTranslate(content);
  if (!text) return;
  const isTranslated = id in atomStore.get(messageTranslationsAtom);
  if (isTranslated || atomStore.get(translationStateAtom)[id] === 'loading') return;
  const sourceLanguage = detectSourceLanguage ? detectLanguage(text) : roleLanguage;
  if (sourceLanguage !== translateLanguage) void executeTranslate(id, text, translateLanguage);
}
