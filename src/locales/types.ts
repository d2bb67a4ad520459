/** One language's texts, keyed by the text as it stands in the code. */
export type TranslationDictionary = Record<string, string>;

/** Texts by the language's code in the app. */
export type Dictionaries = Record<'en' | 'ind' | 'ja' | 'ko' | 'zh-TW', TranslationDictionary>;

/** Absent where all texts are there from the start. */
export type LoadTexts = (language: keyof Dictionaries) => Promise<TranslationDictionary>;
