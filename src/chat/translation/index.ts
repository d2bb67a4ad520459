export { LANGUAGE_NAME_MAP } from '@/ai';
export { LANGUAGE_MAP, TRANSLATE_LANGUAGES } from '@/core/i18n';
export { autoTranslate, type AutoTranslateOptions } from './autoTranslate';
export { detectLanguage, isSameLanguage } from './detectLanguage';
export { extractTextToTranslate } from './extractTextToTranslate';
export { translateText, type Translation, type TranslationRequest } from './translateText';
export { useAutoTranslate } from './useAutoTranslate';
export { useCoreTranslate } from './useCoreTranslate';
