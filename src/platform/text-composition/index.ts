import type { ImeCompositionHandler } from './types';

/**
 * Matches a text that ends with a Latin letter, kana, Hangul or a similar character. Chinese,
 * Japanese and Korean keyboards compose words from these, so the last word may be unfinished.
 */
const UNFINISHED_WORD_END_PATTERN =
  /[a-z'\u2006\u00c0-\u024f\u02c7\u02ca\u02cb\u02d9\u3040-\u312f\u3131-\u318e\u31a0-\u31bf\uac00-\ud7a3]$/i;

export const imeCompositionHandler: ImeCompositionHandler = {
  supportsMaxLength: false,
  // On Chinese, Japanese and Korean keyboards, the user composes a word from several letters.
  // Browsers still set `isComposing` when they insert the finished word, so also check the last
  // letter.
  isWordUnfinished: ({ isComposing }, letters) =>
    isComposing !== false && UNFINISHED_WORD_END_PATTERN.test(letters),
  waitForFinishedWord: async () => undefined,
  finishWord: (onFinished) => onFinished(),
  finishText: (_field, text) => text,
  // On phones, these functions change the beginning of a text field, because phones ignore a new
  // `value` while the user is typing. In browsers, a new `value` always works, so the functions do
  // nothing.
  removePrefix: () => undefined,
  insertPrefix: () => undefined,
};
