import { apiClient } from '@/core/api';
import { toBackendLanguageCode, toFrontendLanguageCode } from '@/core/i18n';

export interface TranslationRequest {
  text: string;
  /** Left out when it is not known. */
  sourceLang?: string;
  targetLang: string;
}

export interface Translation {
  translatedText: string;
  targetLang: string;
}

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
      ...(sourceLang && { sourceLang: toBackendLanguageCode(sourceLang) }),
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
