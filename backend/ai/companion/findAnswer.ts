import { turnAround } from './echo';
import { findFacts, findRelated } from './facts';
import { heavyTopics, phrasebooks, remarks } from './phrases';
import type { Topic } from './phrases';
import { isWornOut, pick } from './pick';
import type { Situation } from './Situation';
import type { Gaps } from './say';
import { findTopic, isBrief, isFact } from './topics';

/** What a role can say to something, and what the lines leave open. */
export interface Answer {
  lines: readonly string[];
  gaps?: Gaps;
  /** What it is about, where that is all that matters. */
  topic?: Topic;
}

/** What the role answers to one message; nothing to what the user just tells. */
export function findAnswer(situation: Situation): Answer | undefined {
  const { phrases, hearing, words, hasAsked } = situation;
  const note = answerNote(situation);
  if (note) return { lines: note };
  const remark = remarks.find((topic) => hearing.topics[topic].test(words));
  if (remark === 'crisis') return { lines: phrases.answers.crisis, topic: remark };
  const isRecall = hearing.asksToRecall.test(words) && hearing.isQuestion.test(words);
  if (isRecall && remark !== 'openEnd') return recall(situation);
  if (isAboutRole(situation) && (!remark || moods.has(remark))) {
    return remark ? { lines: phrases.answers.wellBeing } : answerAboutRole(situation);
  }
  if (remark === 'agreement' && hasAsked) return undefined;
  if (remark) return answerTopic(remark, situation);
  if (!/\p{L}|\p{N}/u.test(words)) {
    return { lines: /[?？]/.test(words) ? phrases.answers.confusion : phrases.forSticker };
  }
  if (isUnreadable(words)) return { lines: phrases.puzzled };
  if (hearing.isQuestion.test(words)) return answerQuestion(situation);
  const subject = findTopic(words, hearing);
  return subject && !(hasAsked && isBrief(words, hearing))
    ? answerTopic(subject, situation)
    : undefined;
}

const isAboutRole = ({ hearing, words }: Situation): boolean =>
  hearing.isQuestion.test(words) &&
  (hearing.themes.self.test(words) ||
    (hearing.asksRole.test(words) && !hearing.speaksOfSelf.test(words)));

/** Who asks a role about one of these asks how it is. */
const moods = new Set<Topic>([...heavyTopics, 'tiredness', 'joy']);

/** Who hears much about one thing has said what there is to say, and listens. */
function answerTopic(topic: Topic, { phrases, said }: Situation): Answer | undefined {
  const lines = phrases.answers[topic];
  return isWornOut(lines, said) ? undefined : { lines, topic };
}

/** The app tells in brackets what the user did without words. */
function answerNote({ phrases, words }: Situation): readonly string[] | undefined {
  if (/^（禮物：/.test(words)) return phrases.forGift;
  const sticker = /^\[貼圖：(.*)\]/.exec(words)?.[1];
  if (sticker !== undefined) {
    // The names of those in the store are Chinese, whatever the user speaks.
    const topic = findTopic(sticker, phrasebooks['zh-TW'].hearing);
    return topic && toldByStickers.has(topic) ? phrases.answers[topic] : phrases.forSticker;
  }
  if (/^\(对方拍了拍/.test(words)) return phrases.forTap;
  if (/^\(对方撤回/.test(words)) return phrases.forRecall;
  if (/^\(对方发送了一张图片/.test(words)) return phrases.forPicture;
  if (/^\(对方发起了一次语音通话/.test(words)) return phrases.forCall;
  if (/^\(对方(领取|接收)了你/.test(words)) return phrases.forRedPacket;
  if (/^\(对方向你发起了一次转账/.test(words)) return phrases.forTransfer;
  return /^\(对方/.test(words) ? phrases.reactions : undefined;
}

const toldByStickers = new Set<Topic>(['sadness', 'anger', 'affection', 'bedtime', 'thanks']);

/** One letter again and again, or more consonants than anybody can pronounce. */
const isUnreadable = (words: string): boolean =>
  /^(\p{L})\1{3,}[^\p{L}]*$/u.test(words) || /^\S*[bcdfghjklmnpqrstvwxz]{6}\S*$/i.test(words);

function answerAboutRole({ phrases, hearing, words, facts, said }: Situation): Answer {
  const fitting = findFacts(facts, words, hearing, phrases);
  // A persona begins with what matters most.
  const isOpen = hearing.themes.self.test(words);
  const fact = (isOpen && fitting.find((one) => !said.includes(one))) || pick(fitting, said);
  if (fact) return { lines: phrases.aboutRole, gaps: { fact } };
  return { lines: hearing.asksTaste.test(words) ? phrases.taste : phrases.evading };
}

/** Questions about the user want to know what the role remembers, or what it thinks. */
function answerQuestion(situation: Situation): Answer {
  const { phrases, hearing, words, told } = situation;
  if (!hearing.speaksOfSelf.test(words)) return { lines: phrases.unsure };
  const known = findRelated(told, words, hearing);
  return known.length > 0 ? remind(situation, known) : { lines: phrases.answers.advice };
}

/** What the user has told, that which is asked for if it is known. */
function recall(situation: Situation): Answer {
  const { phrases, hearing, words, told, userName } = situation;
  if (hearing.asksName.test(words)) {
    return { lines: userName ? phrases.naming : phrases.forgetting };
  }
  const related = findRelated(told, words, hearing, 1);
  if (related.length > 0) return remind(situation, related);
  // Who asks for something that the role has never heard of is not told something else.
  const isOpen = findRelated([words], words, hearing, 1).length === 0;
  const weighty = told.filter((sentence) => isFact(sentence, hearing));
  const [newest] = weighty.length > 0 ? weighty : told;
  return isOpen && newest ? remind(situation, [newest]) : { lines: phrases.forgetting };
}

function remind({ phrases, said }: Situation, memories: readonly string[]): Answer {
  return {
    lines: phrases.remembering,
    gaps: { memory: turnAround(pick(memories, said), phrases) },
  };
}
