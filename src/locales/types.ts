/** The texts of one language. The keys are the texts in the code, which are Chinese. */
export type TranslationDictionary = Record<string, string>;

export type Dictionaries = Record<'en' | 'ind' | 'ja' | 'ko' | 'zh-TW', TranslationDictionary>;

/** Loads the texts of a language. Phones do not need this, because all texts are in the bundle. */
export type TranslationLoader = (language: keyof Dictionaries) => Promise<TranslationDictionary>;
