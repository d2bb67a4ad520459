import en from './joined/en';
import id from './joined/id';
import ja from './joined/ja';
import ko from './joined/ko';
import zh_tw from './joined/zh_tw';
import type { Dictionaries, TranslationLoader } from './types';

export type * from './types';

/**
 * The texts that are available when the app starts. Phones have the texts of all languages, so
 * there is nothing to load later.
 */
export const translationsLoadedAtStart: Dictionaries = { en, ind: id, ja, ko, 'zh-TW': zh_tw };

export const translationLoader: TranslationLoader | undefined = undefined;
