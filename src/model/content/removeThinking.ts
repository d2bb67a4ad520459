const THINKING_TAG_PATTERN = '(?:think|thinking|thought|reasoning|analysis|reflection|scratchpad)';

/** Patterns for the control tokens in a model's output, which are not part of the reply. */
export const LLM_CONTROL_TOKEN_PATTERNS = {
  thinkingBegins: new RegExp(`<${THINKING_TAG_PATTERN}>`, 'i'),
  thinkingEnds: new RegExp(`</${THINKING_TAG_PATTERN}>`, 'i'),
  /** Matches the notes that the model writes before its reply, up to the next control token. */
  messageToItself: /(?:analysis|commentary)\s*<\|message\|>(?:(?!<\|)[^])*/g,
  /**
   * Text after the end of the reply. Models sometimes continue and invent the user's next message.
   */
  textAfterReply: /<[|｜](?:user|endoftext|(?!message)\w+\|>\s*user\s*(?:\n|<\||$))[^]*/i,
  /**
   * A control token between messages or at the end of the output, such as `<|start|>assistant`. A
   * reply can also begin with "assistant", so this word only belongs to the token if no other text
   * follows in the same line.
   */
  turn: /<[|｜][\w▁]+[|｜]>(?:\s*(?:assistant|final)\s*(?=\n|<\||$))?|<(?:\/s|end_of_turn)>\s*$/i,
};
const { thinkingBegins, thinkingEnds, messageToItself, textAfterReply, turn } =
  LLM_CONTROL_TOKEN_PATTERNS;

/**
 * Returns the text before an unclosed thought, as in `Hi <think>Hm`. Skips tags between two words,
 * as in "Use a <think> tag", because such a text probably only mentions the tag.
 */
function removeUnclosedThought(text: string): string {
  const thought = [...text.matchAll(new RegExp(thinkingBegins, 'gi'))].find(({ index, 0: tag }) => {
    const isBetweenWords = /\S $/.test(text.slice(0, index)) && text[index + tag.length] === ' ';
    return !isBetweenWords;
  });
  return thought ? text.slice(0, thought.index) : text;
}

/**
 * Removes the model's thoughts, which are enclosed in tags. The opening or the closing tag may be
 * missing.
 */
function removeTaggedThoughts(text: string): string {
  const parts = text.split(thinkingEnds);
  const answer = parts.pop() ?? '';
  // The text was split at the closing tags, so each part ends with a thought. Keep only the text
  // before the opening tag, or nothing if the opening tag is missing.
  const textsBeforeThoughts = parts.map((part) => {
    const start = part.search(thinkingBegins);
    return start >= 0 ? part.slice(0, start) : '';
  });
  return textsBeforeThoughts.join('') + removeUnclosedThought(answer);
}

/**
 * Returns the part of the model's output that is the reply. Control tokens divide the output into
 * parts, and the last part with text is the reply.
 */
const extractReplyFromModelOutput = (text: string): string =>
  text
    .replace(messageToItself, '')
    .replace(textAfterReply, '')
    .split(turn)
    .findLast((turnText) => turnText.trim()) ?? '';

const ANY_LLM_CONTROL_TOKEN_PATTERN = new RegExp(
  `</?${THINKING_TAG_PATTERN}>|<[|｜]|<(?:/s|end_of_turn)>`,
  'i',
);

/** Whether a text is JSON, possibly within a Markdown code block. */
function isJson(text: string): boolean {
  try {
    JSON.parse(text.replace(/^\s*```\w*|```\s*$/g, ''));
    return true;
  } catch {
    return false;
  }
}

/** Returns a model's reply without its thoughts and control tokens. */
export function removeThinking(text: string): string {
  // Search for "<" first, because this is fast and most replies have no control tokens.
  const hasMarks = text.includes('<') && ANY_LLM_CONTROL_TOKEN_PATTERN.test(text);
  // Leave JSON unchanged: text in JSON that looks like a control token belongs to the reply.
  if (!hasMarks || isJson(text)) return text;
  return removeTaggedThoughts(extractReplyFromModelOutput(text)).trim();
}
