import { getLocales } from 'expo-localization';

function findSystemLanguage(): string | undefined {
  try {
    const locale = getLocales()[0];
    const tag = locale?.languageTag || locale?.languageCode;
    if (tag) return tag;
  } catch {
    // The formatter below knows the locale on devices that do not list theirs.
  }
  try {
    return new Intl.DateTimeFormat().resolvedOptions().locale;
  } catch {
    return undefined;
  }
}

/** The device's own language tag, as it was when the app started. */
export const systemLanguage = findSystemLanguage() || 'en';
