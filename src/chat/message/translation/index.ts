export { TranslationResult } from './TranslationResult';
export { useTranslate } from './useTranslate';
