import { composeReply } from './compose';
import type { Situation } from './Situation';
import { say } from './say';
import { joinSentences, splitSentences } from './sentences';

/** The app says so in the user's place when nobody has spoken for a while. */
const SILENCE = /^\(对方已经沉默/;

/** What the role says next on the phone: a sentence or two, since nobody can skim what is spoken. */
export function speak(situation: Situation): string {
  const [newest = ''] = situation.messages.slice(-1);
  const { phrases, hearing } = situation;
  const bubbles = SILENCE.test(newest)
    ? say(phrases.afterSilence, situation)
    : composeReply({ ...situation, messages: [newest] });
  const sentences = splitSentences(bubbles.join(' '));
  if (hearing.topics.crisis.test(newest)) return sentences.reduce(joinSentences);
  // The last one keeps the talk going.
  return [...sentences.slice(0, 1), ...sentences.slice(1).slice(-1)].reduce(joinSentences);
}

/** The first words of a call that the role picks up. */
export const pickUp = (situation: Situation): string =>
  say(situation.phrases.pickingUp, situation).join(' ');
