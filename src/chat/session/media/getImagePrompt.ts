import { LANGUAGE_NAME_MAP } from '@/ai';

/** Has a model describe a picture in the language of the role that is to see it. */
export function getImagePrompt(languageCode?: string): string | undefined {
  const language = languageCode && LANGUAGE_NAME_MAP[languageCode];
  return language && `請務必使用${language}輸出全部的理解結果。`;
}
