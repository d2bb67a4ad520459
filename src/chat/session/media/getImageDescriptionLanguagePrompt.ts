import { LANGUAGE_NAME_MAP } from '@/ai';

/** Returns an instruction for the model to describe an image in the role's language. */
export function getImageDescriptionLanguagePrompt(languageCode?: string): string | undefined {
  const language = languageCode && LANGUAGE_NAME_MAP[languageCode];
  return language && `請務必使用${language}輸出全部的理解結果。`;
}
