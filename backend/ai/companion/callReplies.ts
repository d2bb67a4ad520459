import { composeReply } from './composeReply';
import type { ParsedPrompt } from './ParsedPrompt';
import { pickPreparedReplyMessages } from './pickPreparedReplyMessages';
import { joinSentences, splitSentences } from './sentences';

/** Matches the note that the app adds to a prompt when nobody has spoken for a while in a call. */
const SILENCE_NOTE_PATTERN = /^\(对方已经沉默/;

/**
 * Returns what the role says next in a call: at most two sentences, because listeners cannot skim.
 * If the user is in danger, returns the whole reply.
 */
export function composeCallReply(prompt: ParsedPrompt): string {
  const [newest = ''] = prompt.messages.slice(-1);
  const { phrases, patterns } = prompt;
  const bubbles = SILENCE_NOTE_PATTERN.test(newest)
    ? pickPreparedReplyMessages(phrases.afterSilence, prompt)
    : composeReply({ ...prompt, messages: [newest] });
  const sentences = splitSentences(bubbles.join(' '));
  if (patterns.topics.crisis.test(newest)) return sentences.reduce(joinSentences);
  // Keep the answer short: only the first sentence, and the last one, which is often a question to
  // the user.
  return [...sentences.slice(0, 1), ...sentences.slice(1).slice(-1)].reduce(joinSentences);
}

/** Returns what the role says when it answers a call. */
export const composeCallOpening = (prompt: ParsedPrompt): string =>
  pickPreparedReplyMessages(prompt.phrases.pickingUp, prompt).join(' ');
