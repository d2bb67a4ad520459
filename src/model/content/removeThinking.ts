const THINKING_TAG = '(?:think|thinking|thought|reasoning|analysis|reflection|scratchpad)';

/** How models mark the parts of their output that are not the answer. */
export const REPLY_MARKERS = {
  thinkingBegins: new RegExp(`<${THINKING_TAG}>`, 'i'),
  thinkingEnds: new RegExp(`</${THINKING_TAG}>`, 'i'),
  /** A message to the model itself, up to the next mark. */
  aside: /(?:analysis|commentary)\s*<\|message\|>(?:(?!<\|)[^])*/g,
  /** Text that the model writes in the name of the user, or after its answer has ended. */
  strays: /<[|｜](?:user|endoftext|(?!message)\w+\|>\s*user\s*(?:\n|<\||$))[^]*/i,
  /**
   * A mark between two turns. The speaker's name may follow it, such as "assistant". That counts
   * only before a line break, another mark or the end, because an answer can begin with the same
   * word.
   */
  turn: /<[|｜][\w▁]+[|｜]>(?:\s*(?:assistant|final)\s*(?=\n|<\||$))?|<(?:\/s|end_of_turn)>\s*$/i,
};
const { thinkingBegins, thinkingEnds, aside, strays, turn } = REPLY_MARKERS;

/**
 * An opening tag without a closing one. A tag with spaces around it is part of the answer, which
 * then mentions the tag.
 */
const UNCLOSED_THINKING = new RegExp(`(?<!\\S )<${THINKING_TAG}>|<${THINKING_TAG}>(?! )`, 'i');

/** Removes the thoughts between tags, also if the opening or the closing tag is missing. */
function removeTaggedThoughts(text: string): string {
  const parts = text.split(thinkingEnds);
  const answer = parts.pop() ?? '';
  // Each of the other parts ends with thoughts. Without an opening tag, it has nothing else.
  const textsBeforeThoughts = parts.map((part) => {
    const start = part.search(thinkingBegins);
    return start >= 0 ? part.slice(0, start) : '';
  });
  const unclosedStart = answer.search(UNCLOSED_THINKING);
  return (
    textsBeforeThoughts.join('') + (unclosedStart >= 0 ? answer.slice(0, unclosedStart) : answer)
  );
}

/** Returns the last turn that is not empty, without messages to the model itself. */
const getLastTurn = (text: string): string =>
  text
    .replace(aside, '')
    .replace(strays, '')
    .split(turn)
    .findLast((turnText) => turnText.trim()) ?? '';

const ANY_MARK = new RegExp(`</?${THINKING_TAG}>|<[|｜]|<(?:/s|end_of_turn)>`, 'i');

/** Whether a text is JSON, also within a Markdown code block. */
function isJson(text: string): boolean {
  try {
    JSON.parse(text.replace(/^\s*```\w*|```\s*$/g, ''));
    return true;
  } catch {
    return false;
  }
}

/** Returns a model's answer without its thoughts and without the marks between its turns. */
export function removeThinking(text: string): string {
  // Most answers have no marks, and searching for "<" is fast.
  const hasMarks = text.includes('<') && ANY_MARK.test(text);
  // In JSON, the marks are part of the texts.
  if (!hasMarks || isJson(text)) return text;
  return removeTaggedThoughts(getLastTurn(text)).trim();
}
