export { TranslationResult } from './TranslationResult';
export { useTranslate, type MessageTranslation } from './useTranslate';
