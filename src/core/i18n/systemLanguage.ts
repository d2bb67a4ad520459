import { getLocales } from 'expo-localization';

function findSystemLanguage(): string | undefined {
  try {
    const locale = getLocales()[0];
    const tag = locale?.languageTag || locale?.languageCode;
    if (tag) return tag;
  } catch {
    // Some devices do not list their locales, so try the locale of a date format below.
  }
  try {
    return new Intl.DateTimeFormat().resolvedOptions().locale;
  } catch {
    return undefined;
  }
}

/** The language tag of the device when the app started. */
export const systemLanguage = findSystemLanguage() || 'en';
