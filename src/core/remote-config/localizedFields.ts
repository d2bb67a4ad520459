import { normalizeLanguageTag, type AppLanguage } from '../i18n';
import type { ValueByLanguageCode } from './types';

/** Renames the Indonesian entry from "id" to the app's language code "ind". */
export function normalizeLanguageRecord<T extends ValueByLanguageCode<unknown>>(
  record: T | undefined,
): T | undefined {
  if (!record || !('id' in record)) return record;
  const { id, ...rest } = record;
  return { ...rest, ind: rest.ind || id } as unknown as T;
}

/**
 * For each language, the fields that can contain a record's translation. The app uses the first
 * field that exists, so an Indonesian user sees the English text if there is no Indonesian one.
 */
const TRANSLATION_FIELDS: Record<AppLanguage, string[]> = {
  en: ['en'],
  ind: ['ind', 'en'],
  ja: ['ja', 'en'],
  ko: ['ko', 'en'],
  'zh-TW': ['zh-tw', 'zh-TW'],
};

const isPlainObject = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Returns a record with its texts in the given language. Texts without a translation stay
 * unchanged.
 */
export function getLocalizedField<T extends object>(record: T, language?: string): T {
  const fields = record as Record<string, unknown>;
  const translations = TRANSLATION_FIELDS[normalizeLanguageTag(language)]
    .map((key) => fields[key])
    .find(isPlainObject);
  return { ...record, ...translations };
}

export const getVoiceDisplayName = (voice: { name?: string }, language?: string): string =>
  getLocalizedField(voice, language).name || '';
