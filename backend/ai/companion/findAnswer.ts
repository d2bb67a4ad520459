import { quote, turnAround } from './echo';
import { findFacts, findRelated, findTheme } from './facts';
import { playOn } from './games';
import { heavyTopics, phrasebooks, remarks } from './phrases';
import type { Theme, Topic } from './phrases';
import { isWornOut, pick } from './pick';
import { answerPlainly, findNameIn } from './plainAnswers';
import type { Situation } from './Situation';
import type { Gaps } from './say';
import { withFullStop } from './sentences';
import { findTopic, isAboutRole, isBrief, isFact, isNote, isStatement, isTalk } from './topics';

/** What a role can say to something, and what the lines leave open. */
export interface Answer {
  lines: readonly string[];
  gaps?: Gaps;
  /** What it is about, where that is all that matters. */
  topic?: Topic;
}

/** What the role answers to one message; nothing to what the user just tells. */
export function findAnswer(situation: Situation): Answer | undefined {
  const { phrases, hearing, words, isHeavy } = situation;
  const note = answerNote(situation);
  if (note) return { lines: note };
  const topic = findTopic(words, hearing);
  const remark = remarks.find((one) => one === topic);
  if (remark === 'crisis') return { lines: phrases.answers.crisis, topic: remark };
  const plain = answerPlainly(situation);
  if (plain) return { lines: ['{words}'], gaps: { words: plain } };
  const wish = answerWish(situation, remark);
  if (wish) return wish;
  if (isAboutRole(words, hearing) && (!remark || moods.has(remark))) {
    const isMood = remark && !hearing.asksWhat.test(words);
    return isMood ? { lines: phrases.undecided } : answerAboutRole(situation);
  }
  if (remark) return answerRemark(remark, situation);
  if (!topic && !/\p{L}|\p{N}/u.test(words)) return { lines: answerSigns(situation) };
  if (isUnreadable(words)) return { lines: phrases.puzzled };
  if (wantsAttention(situation)) return { lines: phrases.answers.company };
  if (hearing.isQuestion.test(words)) return answerQuestion(situation);
  // Who mourns does not want to hear that tea makes somebody hungry.
  if (!topic || isHeavy) return undefined;
  const isAnswer = isBrief(words, hearing) && isAskedAbout(topic, situation);
  // "I'm a teacher" is about work, although teachers belong to school.
  const isWork = topic === 'study' && hearing.tellsOfWork.test(words);
  return isAnswer ? undefined : answerTopic(isWork ? 'work' : topic, situation);
}

/** The user plays along, wants to be called something, to ring up, or to be remembered. */
function answerWish(situation: Situation, remark?: Topic): Answer | undefined {
  const { phrases, hearing, words } = situation;
  const isQuestion = hearing.isQuestion.test(words);
  const isMove = !remark && !isQuestion && !isBrief(words, hearing);
  const move = isMove ? playOn(situation) : undefined;
  if (move) return { lines: move };
  if (hearing.callsSelf.test(words)) return { lines: phrases.renaming };
  if (hearing.asksToCall.test(words)) return { lines: phrases.forCall };
  const isRecall =
    isQuestion &&
    (hearing.asksToRecall.test(words) || hearing.asksName.test(words)) &&
    remark !== 'openEnd';
  return isRecall ? recall(situation) : undefined;
}

function answerRemark(remark: Topic, situation: Situation): Answer | undefined {
  const { phrases, question, age } = situation;
  if (remark === 'age' && age) return { lines: phrases.tellingAge };
  if (remark === 'agreement' && question) return undefined;
  const fact = toldByFacts.has(remark) && findUnsaid(situation);
  return fact ? { lines: phrases.aboutRole, gaps: { fact } } : answerTopic(remark, situation);
}

/** The message is an action such as "*sits down next to you*", or only the role's name. */
const wantsAttention = ({ words, name }: Situation): boolean =>
  /^\*[^*]+\*$/.test(words) ||
  words.replace(/[^\p{L}\p{N} ]/gu, '').toLowerCase() === name.toLowerCase();

/** To what has neither letters nor numbers. */
function answerSigns({ phrases, words }: Situation): readonly string[] {
  if (/^[.。…\s]+$/.test(words)) return phrases.answers.sigh;
  return /[?？]/.test(words) ? phrases.answers.confusion : phrases.forSticker;
}

/** The role's question was one of those that the subject brings, so that a word answers it. */
const isAskedAbout = (subject: Topic, { phrases, question }: Situation): boolean =>
  !!question && phrases.answers[subject].some((line) => line.endsWith(question));

/** A persona may say more about these than anybody else could. */
const toldByFacts = new Set<Topic>(['dwelling', 'meal', 'partner', 'favourite', 'experience']);

const findUnsaid = ({ facts, words, hearing, phrases, said }: Situation): string | undefined =>
  findFacts(facts, words, hearing, phrases).find((fact) => !said.includes(fact));

/** Who asks a role whether it is one of these asks how it is. */
const moods = new Set<Topic>([...heavyTopics, 'tiredness', 'joy']);

/** Who hears much about one thing has said what there is to say, and listens. */
function answerTopic(topic: Topic, situation: Situation): Answer | undefined {
  const { phrases, hearing, words, said } = situation;
  const lines = phrases.answers[topic];
  const wantsAnswer = hearing.isQuestion.test(words) || isTalk(words, hearing);
  return isWornOut(lines, said) && !wantsAnswer ? undefined : { lines, topic };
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

/** Asked about one of these again, the role repeats its answer instead of evading. */
const repeated = new Set<Theme | undefined>(['work', 'home', 'origin']);

function answerAboutRole({ phrases, hearing, words, facts, said }: Situation): Answer {
  const fitting = findFacts(facts, words, hearing, phrases);
  // A persona begins with what matters most.
  const isOpen = hearing.themes.self.test(words);
  const fact = (isOpen && fitting.find((one) => !said.includes(one))) || pick(fitting, said);
  const name = findNameIn(fact, words);
  if (name) return { lines: ['{words}'], gaps: { words: withFullStop(name) } };
  const isFresh = isWornOut([fact], said);
  // Who asks on about what was told a moment ago wants to hear more than that.
  const isPlain = !hearing.asksWhat.test(words) || repeated.has(findTheme(words, hearing));
  if (fact && (!isFresh || isPlain)) {
    return { lines: isFresh ? phrases.repeating : phrases.aboutRole, gaps: { fact } };
  }
  if (hearing.asksWhat.test(words)) return { lines: phrases.evading };
  if (hearing.asksTaste.test(words)) return { lines: phrases.taste };
  const isOfWeather = hearing.topics.weather.test(words);
  return { lines: isOfWeather ? phrases.answers.weather : phrases.undecided };
}

/** Questions about the user want to know what the role remembers, or what it thinks. */
function answerQuestion(situation: Situation): Answer {
  const { phrases, hearing, words, told, toldBefore, facts, said } = situation;
  if (!hearing.speaksOfSelf.test(words)) {
    // "What's its name?" refers to something that the role has told recently.
    const name = facts
      .filter((fact) => isWornOut([fact], said))
      .map((fact) => findNameIn(fact, words))
      .find(Boolean);
    if (name) return { lines: ['{words}'], gaps: { words: withFullStop(name) } };
    if (hearing.topics.weather.test(words)) return { lines: phrases.answers.weather };
    // "Which island?" asks on after what the role has told.
    const isAboutFacts =
      findTheme(words, hearing) !== undefined || findRelated(facts, words, hearing).length > 0;
    if (isAboutFacts) return answerAboutRole(situation);
    return { lines: hearing.asksWhat.test(words) ? phrases.unsure : phrases.undecided };
  }
  const known = findRelated([...told, ...toldBefore], words, hearing);
  if (known.length > 0) return remind(situation, known);
  return { lines: hearing.asksWhat.test(words) ? phrases.forgetting : phrases.undecided };
}

/** Matches questions about the previous message, such as "What did I just say?". */
const OF_LAST_MESSAGE = /\bjust\b|剛|さっき|방금|\b(barusan|tadi)\b/i;

/** What the user has told, that which is asked for if it is known. */
function recall(situation: Situation): Answer {
  const { phrases, hearing, words, userName, previous } = situation;
  const told = [...situation.told, ...situation.toldBefore];
  if (hearing.asksName.test(words)) {
    return { lines: userName ? phrases.naming : phrases.forgetting };
  }
  const work = hearing.themes.work.test(words)
    ? told.filter((sentence) => hearing.tellsOfWork.test(sentence))
    : [];
  const related = work.length > 0 ? work : findRelated(told, words, hearing, 1);
  if (related.length > 0) return remind(situation, related);
  // Who asks for something that the role has never heard of is not told something else.
  const isOpen = findRelated([words], words, hearing, 1).length === 0;
  if (isOpen && OF_LAST_MESSAGE.test(words) && previous && !isNote(previous)) {
    const isTold = isStatement(previous, hearing);
    const memory = isTold ? turnAround(previous, phrases) : quote(previous, phrases);
    return { lines: phrases.remembering, gaps: { memory } };
  }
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
