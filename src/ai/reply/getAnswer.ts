const THINKING = 'think|thinking|thought|reasoning|analysis';
const THINKING_BEGINS = new RegExp(`<(?:${THINKING})>`, 'i');
const THINKING_ENDS = new RegExp(`</(?:${THINKING})>`, 'i');

/** Either end of the thinking may be missing. */
const withoutThinking = (text: string): string =>
  text
    .split(THINKING_ENDS)
    .map((part, index, { length }) => {
      const start = part.search(THINKING_BEGINS);
      if (start >= 0) return part.slice(0, start);
      return index === length - 1 ? part : '';
    })
    .join('');

/** By these models tell their turns apart. Whose turn it is may stand beside them. */
const MARK = /<[|｜][\w▁]+[|｜]>(?:\s*(?:assistant|final)\s*(?=\n|<[|｜]|$))?|<\/s>\s*$/i;
const ASIDE = /(?:analysis|commentary)\s*<\|message\|>[^<]*(?:<(?!\|)[^<]*)*/g;
/** From here on a model speaks for the user, or of something else. */
const STRAYS = /<[|｜](?:user|endoftext|\w+[|｜]>\s*user\s*(?:\n|<[|｜]))[^]*/i;

const getLastTurn = (text: string): string =>
  text
    .replace(ASIDE, '')
    .replace(STRAYS, '')
    .split(MARK)
    .findLast((turn) => turn.trim()) ?? '';

const FENCE = /```(?:json\b|\w*\n)?/gi;
/** An empty list, or a page of something between the app and the model. */
const SAYS_NOTHING = /^[\s[\]{}"]*$|^\s*(?:null\W*$|<html|<!doctype)/i;

/** What a model says in the end, without what it thinks before and the marks around it. */
export function getAnswer(reply: string): string {
  const answer = withoutThinking(getLastTurn(reply)).replace(FENCE, '').trim();
  return SAYS_NOTHING.test(answer) ? '' : answer;
}
