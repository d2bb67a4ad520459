import { composeReply } from './composeReply';
import type { Situation } from './Situation';
import { sayLine } from './sayLine';
import { joinSentences, splitSentences } from './sentences';

/** Matches the note that the app adds to a prompt when nobody has spoken for a while in a call. */
const SILENCE_NOTE = /^\(对方已经沉默/;

/** Returns the role's next sentences in a call: two at most, because listeners cannot skim. */
export function composeCallReply(situation: Situation): string {
  const [newest = ''] = situation.messages.slice(-1);
  const { phrases, patterns } = situation;
  const bubbles = SILENCE_NOTE.test(newest)
    ? sayLine(phrases.afterSilence, situation)
    : composeReply({ ...situation, messages: [newest] });
  const sentences = splitSentences(bubbles.join(' '));
  if (patterns.topics.crisis.test(newest)) return sentences.reduce(joinSentences);
  // Keep the last sentence, which usually continues the conversation, for example with a question.
  return [...sentences.slice(0, 1), ...sentences.slice(1).slice(-1)].reduce(joinSentences);
}

/** Returns the role's first sentences in a call. */
export const composeCallOpening = (situation: Situation): string =>
  sayLine(situation.phrases.pickingUp, situation).join(' ');
