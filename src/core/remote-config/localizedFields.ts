import { normalizeLanguageTag, type AppLanguage } from '../i18n';
import type { LanguageRecord } from './types';

/** Makes a record that calls Indonesian "id" usable by the app's own code "ind". */
export function normalizeLanguageRecord<T extends LanguageRecord<unknown>>(
  record: T | undefined,
): T | undefined {
  if (!record || !('id' in record)) return record;
  const { id, ...rest } = record;
  return { ...rest, ind: rest.ind || id } as unknown as T;
}

const SUB_RECORDS: Record<AppLanguage, string[]> = {
  en: ['en'],
  ind: ['ind', 'en'],
  ja: ['ja', 'en'],
  ko: ['ko', 'en'],
  'zh-TW': ['zh-tw', 'zh-TW'],
};

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The record with its texts in a language, as far as it has them. */
export function getLocalizedField<T extends object>(record: T, language?: string): T {
  const fields = record as Record<string, unknown>;
  const texts = SUB_RECORDS[normalizeLanguageTag(language)]
    .map((key) => fields[key])
    .find(isRecord);
  return { ...record, ...texts };
}

export const getVoiceDisplayName = (voice: { name?: string }, language?: string): string =>
  getLocalizedField(voice, language).name || '';
