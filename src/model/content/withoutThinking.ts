const TAG = '(?:think|thinking|thought|reasoning|analysis|reflection|scratchpad)';

/** How models part their answer from what stands around it. */
export const AROUND_ANSWERS = {
  thinkingBegins: new RegExp(`<${TAG}>`, 'i'),
  thinkingEnds: new RegExp(`</${TAG}>`, 'i'),
  aside: /(?:analysis|commentary)\s*<\|message\|>(?:(?!<\|)[^])*/g,
  /** From here on a model speaks for the user, or of something else. */
  strays: /<[|｜](?:user|endoftext|(?!message)\w+\|>\s*user\s*(?:\n|<\||$))[^]*/i,
  /** Whose turn it is may stand beside it. A role's own words may begin like that, too. */
  turn: /<[|｜][\w▁]+[|｜]>(?:\s*(?:assistant|final)\s*(?=\n|<\||$))?|<(?:\/s|end_of_turn)>\s*$/i,
};
const { thinkingBegins, thinkingEnds, aside, strays, turn } = AROUND_ANSWERS;

/** A tag that stands among words like one of them, and that nothing closes, is talked of. */
const NEVER_ENDS = new RegExp(`(?<!\\S )<${TAG}>|<${TAG}>(?! )`, 'i');

/** Either end of the thinking may be missing. */
const withoutTagged = (text: string): string =>
  text
    .split(thinkingEnds)
    .map((part, index, { length }) => {
      const isLast = index === length - 1;
      const start = part.search(isLast ? NEVER_ENDS : thinkingBegins);
      if (start >= 0) return part.slice(0, start);
      return isLast ? part : '';
    })
    .join('');

const getLastTurn = (text: string): string =>
  text
    .replace(aside, '')
    .replace(strays, '')
    .split(turn)
    .findLast((words) => words.trim()) ?? '';

const IS_MARKED = new RegExp(`</?${TAG}>|<[|｜]|<(?:/s|end_of_turn)>`, 'i');

/** Also in a fence. */
function isJson(text: string): boolean {
  try {
    JSON.parse(text.replace(/^\s*```\w*|```\s*$/g, ''));
    return true;
  } catch {
    return false;
  }
}

/** What a model says in the end, without what it thinks before and the marks of its turns. */
export const withoutThinking = (text: string): string =>
  // Few answers have any, and in JSON they are words of it.
  text.includes('<') && IS_MARKED.test(text) && !isJson(text)
    ? withoutTagged(getLastTurn(text)).trim()
    : text;
