import en from './en.json';
import id from './id.json';
import ja from './ja.json';
import ko from './ko.json';
import zh_tw from './zh_tw.json';

/** One language's texts, keyed by the text as it stands in the code. */
export type TranslationDictionary = Record<string, string>;

export { en, id, ja, ko, zh_tw };
