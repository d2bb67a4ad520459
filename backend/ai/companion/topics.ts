import { remarks, subjects } from './phrases';
import type { Hearing, Phrasebook, Topic } from './phrases';

/** The user did something and wrote nothing: the app tells of it in brackets. */
export const isNote = (words: string): boolean => /^[[(（]/.test(words);

/** What the user has written, as the companion knows it. */
export const toReadable = (words: string, language: Phrasebook): string =>
  isNote(words) ? words : language.spellOut(words);

/** Topics of emoji without words. Emoji for feelings are in the topics of each language. */
const emoji: [RegExp, Topic][] = [
  [/[👋🙋]/u, 'greeting'],
  [/[🌙💤]/u, 'bedtime'],
  [/[🍕🍔🍟🍜🍣🍰🍫☕]/u, 'food'],
];

/** What the words are about, if that is anything that the companion knows. */
export function findTopic(words: string, { topics, denied }: Hearing): Topic | undefined {
  const told = words.replace(denied, '').trim();
  const hasWords = /\p{L}|\p{N}/u.test(told);
  return (
    [...remarks, ...subjects].find((topic) => topics[topic].test(told)) ??
    (hasWords ? undefined : emoji.find(([signs]) => signs.test(told))?.[1])
  );
}

/** The user wants to know something about the role. */
export const isAboutRole = (words: string, hearing: Hearing): boolean =>
  hearing.isQuestion.test(words) &&
  (hearing.themes.self.test(words) ||
    (hearing.asksRole.test(words) && !hearing.speaksOfSelf.test(words)));

/** The user tells something, be it of little weight. */
export const isStatement = (words: string, hearing: Hearing): boolean =>
  !isNote(words) &&
  words.length >= (/[\u3040-\u9fff\uac00-\ud7af]/.test(words) ? 4 : 10) &&
  !hearing.isQuestion.test(words) &&
  !isTalk(words, hearing);

/** Greetings, thanks and requests are forgotten, and nobody wants to be reminded of an insult. */
const talk = new Set<Topic | undefined>([
  'crisis',
  'boundary',
  'complaint',
  'doubt',
  'reason',
  'confusion',
  'goOn',
  'teaser',
  'openEnd',
  'photo',
  'sigh',
  'holiday',
  'bedtime',
  'leaving',
  'greeting',
  'wellBeing',
  'identity',
  'joke',
  'story',
  'clock',
  'confiding',
  'company',
  'meeting',
  'relief',
  'insult',
  'apology',
  'thanks',
  'affection',
  'compliment',
  'recommendation',
  'plea',
  'laughter',
  'shrug',
  'agreement',
]);
export const isTalk = (words: string, hearing: Hearing): boolean =>
  talk.has(findTopic(words, hearing));

/** The user tells something about themselves that will still be true next week. */
export const isFact = (words: string, hearing: Hearing): boolean =>
  [hearing.worthRemembering, hearing.tellsOfWork, hearing.callsSelf].some((one) =>
    one.test(words),
  ) && isStatement(words, hearing);

/** A word or two: an answer to a question rather than a story. */
export const isBrief = (words: string, hearing: Hearing): boolean =>
  !hearing.speaksOfSelf.test(words) && !OF_OTHERS.test(words) && getWeight(words) <= 3;

/** "He is kind" and 「書いてみた」 are stories, however short. */
const OF_OTHERS =
  /^((it|he|she|they|there|this|that|dia|orangnya)\b|[他她牠彼]|걔|그 )|(た|てる)[よねの]?$|[했었았였]어$|了$/i;

/** The number of words, about. */
function getWeight(words: string): number {
  if (/[\u3040-\u30ff\uac00-\ud7af]/.test(words)) return words.length / 1.8;
  return /[\u4e00-\u9fff]/.test(words) ? words.length / 1.5 : words.split(/\s+/).length;
}
