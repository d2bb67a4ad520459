import { apiClient } from '@/core/api';
import { toBackendLanguageCode, toFrontendLanguageCode } from '@/core/i18n';

export interface TranslationRequest {
  text: string;
  /** The language of the text. Undefined if the language is unknown. */
  sourceLang?: string;
  targetLang: string;
}

export interface Translation {
  translatedText: string;
  targetLang: string;
}

/** Translates a text on the server. Rejects if the text is blank or the request fails. */
export async function translateText({
  text,
  sourceLang,
  targetLang,
}: TranslationRequest): Promise<Translation> {
  if (!text.trim()) throw new Error('文本内容为空');
  const translation = await apiClient.post<Omit<Translation, 'targetLang'> & Partial<Translation>>(
    '/v1/translate/tool',
    {
      text,
      sourceLang: sourceLang ? toBackendLanguageCode(sourceLang) : undefined,
      targetLang: toBackendLanguageCode(targetLang),
    },
  );
  return {
    ...translation,
    targetLang: translation.targetLang
      ? toFrontendLanguageCode(translation.targetLang)
      : targetLang,
  };
}
