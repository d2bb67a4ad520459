import { composeReply } from '../compose';
import { findFacts } from '../facts';
import { curiosities } from '../phrases';
import type { Hearing } from '../phrases';
import { isRequest } from '../requests';
import { findTopic, isBrief, isFact, isNote } from '../topics';
import { pickLine } from './pickLine';
import type { GroupSituation } from './readGroupPrompt';
import type { Member } from './readMembers';
import { isPersonal } from './tone';

const mostSentences = 3;

interface Asked {
  situation: GroupSituation;
  said: string;
  /** The user's words can be said again: nobody has done so, and they speak of no role. */
  canEcho: boolean;
}

/** What one role says to the user's messages, in its own language and of nothing but itself. */
export function answerUser(speaker: Member, messages: string[], asked: Asked): string[] {
  const { situation, said, canEcho } = asked;
  const { heard, told, userLanguage } = situation;
  const { lines, facts, phrases } = speaker;
  const words = messages.at(-1) ?? '';

  // What a role can send to one person it cannot send to a group.
  if (!isNote(words) && isRequest(words)) return pickLine([lines.evade[0]], said);
  if (situation.asker === speaker && isShortAnswer(words, heard))
    return pickLine(lines.heard, said);
  const topic = findTopic(words, heard);
  const isKnown =
    findFacts(facts, words, heard, phrases).length > 0 ||
    [...curiosities, 'weather'].some((one) => one === topic);
  if (isPersonal(words, heard) && !isKnown) return pickLine(lines.evade, said);
  if (isFact(words, heard) && !topic) return pickLine(lines.learned, said);
  const reply = composeReply({
    ...speaker,
    hearing: heard,
    system: '',
    messages,
    words: messages.join('\n'),
    said,
    told,
    toldBefore: [],
    age: '',
    userName: '',
    date: '',
    time: '',
    previous: '',
    question: '',
    isHeavy: situation.isHeavy,
    canEcho: canEcho && phrases === userLanguage,
    isSpoken: false,
    hasNewBubbles: false,
  });
  return reply.slice(0, mostSentences);
}

/** Few words that tell nothing new. */
export const isShortAnswer = (words: string, heard: Hearing): boolean =>
  !isNote(words) &&
  [undefined, 'agreement', 'shrug'].includes(findTopic(words, heard)) &&
  !heard.isQuestion.test(words) &&
  !isFact(words, heard) &&
  isBrief(words, heard);
