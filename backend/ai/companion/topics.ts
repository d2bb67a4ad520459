import { heavyTopics, phrasebooks, remarks, subjects } from './phrases';
import type { Hearing, Phrasebook, Topic } from './phrases';
import { toTraditional } from './phrases/zhTW/toTraditional';

/** The user did something and wrote nothing: the app tells of it in brackets. */
export const isNote = (words: string): boolean => /^[[(（]/.test(words);

/** What the user has written, in the script of Taiwan if it is in that of China. */
export const toReadable = (words: string, language: Phrasebook): string =>
  language === phrasebooks['zh-TW'] && !isNote(words) ? toTraditional(words) : words;

/** What the words are about, if that is anything that the companion knows. */
export const findTopic = (words: string, { topics }: Hearing): Topic | undefined =>
  [...remarks, ...subjects].find((topic) => topics[topic].test(words.trim()));

/** So many messages of the user decide what a talk is about. */
const MOOD_LENGTH = 4;

const lightTopics = new Set<Topic>(['joy', 'relief', 'laughter', 'joke']);

/** The talk is about something that hurts or frightens the user, until they are happy again. */
export function isHeavyTalk(messages: string[], hearing: Hearing): boolean {
  const last = messages
    .slice(-MOOD_LENGTH)
    .filter((words) => !isNote(words))
    .map((words) => findTopic(words, hearing))
    .findLast((topic) => topic && (heavyTopics.has(topic) || lightTopics.has(topic)));
  return last !== undefined && heavyTopics.has(last);
}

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
  'laughter',
  'shrug',
  'agreement',
]);
const isTalk = (words: string, hearing: Hearing): boolean => talk.has(findTopic(words, hearing));

/** The user tells something about themselves that will still be true next week. */
export const isFact = (words: string, hearing: Hearing): boolean =>
  hearing.worthRemembering.test(words) && isStatement(words, hearing);

/** A word or two: an answer to a question rather than a story. */
export const isBrief = (words: string, hearing: Hearing): boolean =>
  !hearing.speaksOfSelf.test(words) &&
  (/[\u3040-\u9fff\uac00-\ud7af]/.test(words) ? words.length <= 6 : words.split(/\s+/).length <= 3);
