import type { Typing } from './types';

/**
 * What input methods make words of: letters with their marks, Bopomofo, kana and the parts of Korean
 * syllables. Chinese characters are what comes out.
 */
const RAW_LETTERS =
  /[a-z'\u2006\u00c0-\u024f\u02c7\u02ca\u02cb\u02d9\u3040-\u312f\u3131-\u318e\u31a0-\u31bf\uac00-\ud7a3]$/i;

export const typing: Typing = {
  limitsFields: false,
  // Browsers count the chosen word, too, as one in the making.
  isMakingWord: ({ isComposing }, letters) => isComposing !== false && RAW_LETTERS.test(letters),
  whenWritten: async () => undefined,
  finishWord: (goOn) => goOn(),
  finishText: (_, text) => text,
  // No letter comes between a press and what the app does about it.
  takeOut: () => undefined,
  putBack: () => undefined,
};
