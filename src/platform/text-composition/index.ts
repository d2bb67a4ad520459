import type { ImeCompositionHandler } from './types';

/**
 * Matches a text that ends with an unfinished word: with letters of Pinyin, Bopomofo, Japanese kana
 * or Korean. When the user has chosen a Chinese word, the text ends with a Chinese character
 * instead.
 */
const UNFINISHED_WORD_END_PATTERN =
  /[a-z'\u2006\u00c0-\u024f\u02c7\u02ca\u02cb\u02d9\u3040-\u312f\u3131-\u318e\u31a0-\u31bf\uac00-\ud7a3]$/i;

export const imeCompositionHandler: ImeCompositionHandler = {
  supportsMaxLength: false,
  // `isComposing` is not enough, because browsers set it even for the event that inserts the
  // finished word. So check the last letter, too.
  isWordUnfinished: ({ isComposing }, letters) =>
    isComposing !== false && UNFINISHED_WORD_END_PATTERN.test(letters),
  waitForFinishedWord: async () => undefined,
  finishWord: (onFinished) => onFinished(),
  finishText: (_field, text) => text,
  // Browsers need no special treatment: a new `value` replaces the text before the user can type
  // another letter.
  removePrefix: () => undefined,
  insertPrefix: () => undefined,
};
