import i18next from 'i18next';
import { initReactI18next } from 'react-i18next';
import { firstTexts, loadTexts } from '@/locales';
import { STORAGE_KEYS } from '../state/storageKeys';
import { SyncStorage } from '../state/syncStorage';
import { applyPageLanguage } from './applyPageLanguage';
import { normalizeLanguageTag, supportedLanguages, type AppLanguage } from './languages';
import { systemLanguage } from './systemLanguage';

const FALLBACK = 'en';
const NAMESPACE = 'translation';

/** The language chosen before, else the device's. */
function chooseStartLanguage(): AppLanguage {
  const stored = SyncStorage.getItem(STORAGE_KEYS.LANGUAGE);
  const language = normalizeLanguageTag(stored || systemLanguage);
  if (language !== stored) SyncStorage.note(STORAGE_KEYS.LANGUAGE, language);
  return language;
}

let areTextsThere = !loadTexts;

/** Ready for the first page as soon as it is imported, and for the others after `textsReady`. */
export const i18n = i18next.createInstance();

i18n.on('languageChanged', applyPageLanguage);
void i18n.use(initReactI18next).init({
  resources: Object.fromEntries(
    Object.entries(firstTexts).map(([language, texts]) => [language, { [NAMESPACE]: texts }]),
  ),
  lng: chooseStartLanguage(),
  fallbackLng: FALLBACK,
  supportedLngs: supportedLanguages,
  load: 'currentOnly',
  interpolation: { escapeValue: false },
  // Keys are whole sentences, in which both marks occur.
  keySeparator: false,
  nsSeparator: false,
  returnNull: false,
  returnEmptyString: false,
  initAsync: false,
  // Nobody shall read a key only because its text is still on the way.
  parseMissingKeyHandler: (key, text?: string) => text ?? (areTextsThere ? key : ''),
});

const learning = new Map<AppLanguage, Promise<void>>();
const learned = new Set<AppLanguage>();

/** Whether the texts of a language are here, so that it can be spoken without a network. */
export const isLearned = (language: AppLanguage): boolean => !loadTexts || learned.has(language);

/** Has all texts of a language brought, once. They may take for ever. */
export function learn(language: AppLanguage): Promise<void> {
  const known = learning.get(language);
  if (known || !loadTexts) return known ?? Promise.resolve();
  const texts = loadTexts(language).then((loaded) => {
    i18n.addResourceBundle(language, NAMESPACE, loaded, true, true);
    learned.add(language);
  });
  learning.set(language, texts);
  // Who asks again may have more luck.
  texts.catch(() => learning.delete(language));
  return texts;
}

/** Resolves when every text can be shown. What loads after the first page waits for it. */
export async function textsReady(): Promise<void> {
  await Promise.all([learn(getDefaultLanguageCode()), learn(FALLBACK)]);
  areTextsThere = true;
}

if (loadTexts) {
  const speak = i18n.changeLanguage;
  let wanted: string | undefined;
  // A language is spoken when its texts have come, unless another was chosen meanwhile.
  i18n.changeLanguage = async (language, done) => {
    wanted = language;
    await learn(normalizeLanguageTag(language));
    return wanted === language ? speak(language, done) : i18n.t;
  };
}

export const getDefaultLanguageCode = (): AppLanguage => normalizeLanguageTag(i18n.language);
