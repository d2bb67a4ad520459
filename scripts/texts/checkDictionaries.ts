import { simplifiedCharacters } from './simplifiedCharacters';

export const DICTIONARY_LANGUAGES = ['en', 'id', 'ja', 'ko', 'zh_tw'] as const;

export type Language = (typeof DICTIONARY_LANGUAGES)[number];
export type Dictionary = Record<string, string>;
export type Dictionaries = Record<Language, Dictionary>;

/**
 * For each Chinese text, the languages whose translation may have different line breaks or spaces.
 */
type UncheckedLanguagesByText = Record<string, readonly Language[]>;

export interface DictionaryCheckExemptions {
  /**
   * Texts whose translation may have more or fewer line breaks than the Chinese key. Listed by the
   * beginning of the key.
   */
  lineBreaks: UncheckedLanguagesByText;
  /**
   * Texts whose translation begins with a space, although the Chinese text does not. The app adds
   * another text before them, and Chinese needs no space between the two.
   */
  spaceBefore: UncheckedLanguagesByText;
  /**
   * Texts whose translation ends with a space, although the Chinese text does not. The app adds
   * another text after them, and Chinese needs no space between the two.
   */
  spaceAfter: UncheckedLanguagesByText;
}

const FULL_WIDTH_PUNCTUATION = /[，。！？：（）]/u;

/** For each language, the characters that must not occur in its translations. */
const FORBIDDEN_CHARACTERS: Record<Language, RegExp> = {
  en: FULL_WIDTH_PUNCTUATION,
  id: FULL_WIDTH_PUNCTUATION,
  ko: FULL_WIDTH_PUNCTUATION,
  ja: /[，!?]/u,
  zh_tw: new RegExp(`[${simplifiedCharacters.replace(/\s/g, '')}]`, 'u'),
};

const listPlaceholders = (text: string): string =>
  (text.match(/\{\{.*?\}\}/g) ?? []).sort().join(' ') || 'none';
const countLineBreaks = (text: string): number => text.split('\n').length - 1;
function* checkText(
  language: Language,
  key: string,
  text: string,
  { lineBreaks, spaceBefore, spaceAfter }: DictionaryCheckExemptions,
): Generator<string> {
  if (!text.trim()) yield 'is empty';
  if (listPlaceholders(text) !== listPlaceholders(key)) {
    yield `has the placeholders ${listPlaceholders(text)} instead of ${listPlaceholders(key)}`;
  }
  const hasOwnBreaks = Object.entries(lineBreaks).some(
    ([beginning, languages]) => key.startsWith(beginning) && languages.includes(language),
  );
  if (countLineBreaks(text) !== countLineBreaks(key) && !hasOwnBreaks) {
    yield `has ${countLineBreaks(text)} line breaks instead of ${countLineBreaks(key)}`;
  }
  const ends = [
    ['begin', /^\s/, spaceBefore],
    ['end', /\s$/, spaceAfter],
  ] as const;
  for (const [verb, space, exceptionsForEnd] of ends) {
    const isJoined = space.test(key) || exceptionsForEnd[key]?.includes(language) === true;
    if (space.test(text) !== isJoined) yield `must ${isJoined ? '' : 'not '}${verb} with a space`;
  }
  const wrong = FORBIDDEN_CHARACTERS[language].exec(text);
  if (wrong) yield `has "${wrong[0]}", which this language does not use`;
}

/** Returns the errors in the dictionaries of all languages, one line for each. */
export function checkDictionaries(
  tables: Dictionaries,
  exceptions: DictionaryCheckExemptions,
  folder = '',
): string[] {
  const allKeys = new Set(
    DICTIONARY_LANGUAGES.flatMap((language) => Object.keys(tables[language])),
  );
  return DICTIONARY_LANGUAGES.flatMap((language) => {
    const name = `${folder}${language}.json`;
    const table = tables[language];
    const keys = Object.keys(table);
    const missing = [...allKeys].filter((key) => !Object.hasOwn(table, key));
    const unsorted = keys.find((key, index) => index > 0 && keys[index - 1]! > key);
    return [
      ...missing.map((key) => `${name} has no entry for ${JSON.stringify(key)}`),
      ...(unsorted
        ? [`${name} is not sorted: ${JSON.stringify(unsorted)} is in the wrong place`]
        : []),
      ...Object.entries(table).flatMap(([key, text]) =>
        Array.from(
          checkText(language, key, text, exceptions),
          (fault) => `${name}: ${JSON.stringify(key)} ${fault}`,
        ),
      ),
    ];
  });
}
