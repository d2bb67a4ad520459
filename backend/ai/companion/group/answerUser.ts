import { composeReply } from '../compose';
import { findFacts } from '../facts';
import type { Phrasebook } from '../phrases';
import { isRequest } from '../requests';
import { pickLine } from './pickLine';
import type { Member } from './readMembers';
import { findTopic, isFact, isNote, isPersonal, SHORT_ANSWERS } from './topics';

const mostSentences = 3;

interface Asked {
  heard: Phrasebook;
  said: string;
  /** The user answers what this role has asked. */
  isAsker: boolean;
  /** The user's words can be said again: nobody has done so, and they speak of no role. */
  canEcho: boolean;
}

/** What one role says to the user's messages, in its own language and of nothing but itself. */
export function answerUser(speaker: Member, messages: string[], asked: Asked): string[] {
  const { heard, said } = asked;
  const { lines, facts } = speaker;
  const phrases = hearIn(heard, speaker.phrases);
  const words = messages.at(-1) ?? '';

  // What a role can send to one person it cannot send to a group.
  if (!isNote(words) && isRequest(words)) return pickLine([lines.evade[0]], said);
  if (asked.isAsker && isShortAnswer(words, heard)) return pickLine(lines.heard, said);
  const isKnown = findFacts(facts, words, phrases).length > 0;
  if (isPersonal(words, heard) && !isKnown) return pickLine(lines.evade, said);
  if (isFact(words, heard) && findTopic(words, heard) < 0) return pickLine(lines.learned, said);
  const reply = composeReply({
    ...speaker,
    phrases: asked.canEcho ? phrases : { ...phrases, echoes: phrases.listening },
    system: '',
    messages,
    words: messages.join('\n'),
    said,
    hasNewBubbles: false,
  });
  return reply.slice(-mostSentences);
}

export const isShortAnswer = (words: string, heard: Phrasebook): boolean =>
  !isNote(words) &&
  [-1, SHORT_ANSWERS].includes(findTopic(words, heard)) &&
  !heard.isQuestion.test(words) &&
  !isFact(words, heard) &&
  words.length <= (/[\u3040-\u9fff\uac00-\ud7af]/.test(words) ? 6 : 20);

/** The role understands the user's language and speaks its own: it cannot say their words again. */
const hearIn = (heard: Phrasebook, spoken: Phrasebook): Phrasebook =>
  heard === spoken
    ? spoken
    : {
        ...spoken,
        topics: spoken.topics.map(([, answers], at) => [heard.topics[at]?.[0] ?? /$^/, answers]),
        isQuestion: heard.isQuestion,
        asksRole: heard.asksRole,
        themes: [],
        echoes: spoken.listening,
      };
