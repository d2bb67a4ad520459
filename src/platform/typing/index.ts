import type { Typing } from './types';

/**
 * A text that ends with a letter of an unfinished word: Latin letters with tone marks (Pinyin),
 * Bopomofo, kana or Korean. After the user has chosen a word, the text ends with a Chinese character.
 */
const ENDS_WITH_RAW_LETTER =
  /[a-z'\u2006\u00c0-\u024f\u02c7\u02ca\u02cb\u02d9\u3040-\u312f\u3131-\u318e\u31a0-\u31bf\uac00-\ud7a3]$/i;

export const typing: Typing = {
  supportsMaxLength: false,
  // Browsers also set `isComposing` for the event that inserts the chosen word.
  isMakingWord: ({ isComposing }, letters) =>
    isComposing !== false && ENDS_WITH_RAW_LETTER.test(letters),
  waitForFinishedWord: async () => undefined,
  finishWord: (onFinished) => onFinished(),
  finishText: (_field, text) => text,
  // Browsers apply a new `value` before the next letter, so these need to do nothing.
  takeOut: () => undefined,
  putBack: () => undefined,
};
