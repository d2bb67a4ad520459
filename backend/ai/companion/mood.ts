import { heavyTopics } from './phrases';
import type { Hearing, Phrasebook, Topic } from './phrases';
import { findTopic, isAboutRole, isNote } from './topics';

/** So many messages of the user decide what a talk is about. What frightens or annoys passes sooner. */
const MOOD_LENGTH = 4;
const PASSING_MOOD_LENGTH = 2;

const lightTopics = new Set<Topic>(['joy', 'relief', 'laughter', 'joke']);
const passingTopics = new Set<Topic>(['worry', 'pressure', 'anger']);

/** The talk is about something that hurts or frightens the user, until they are happy again. */
export function isHeavyTalk(messages: string[], hearing: Hearing): boolean {
  const last = messages
    // "What are you afraid of?" is no worry of the user's.
    .map((words) =>
      isNote(words) || isAboutRole(words, hearing) ? undefined : findTopic(words, hearing),
    )
    .slice(-MOOD_LENGTH)
    .map((topic, at, { length }) => ({ topic, age: length - at }))
    .filter(({ topic, age }) => !passingTopics.has(topic!) || age <= PASSING_MOOD_LENGTH)
    .findLast(({ topic }) => topic && (heavyTopics.has(topic) || lightTopics.has(topic)));
  return !!last?.topic && heavyTopics.has(last.topic);
}

/** Who writes like this is in no mood to be consoled. */
export const isElated = (words: string): boolean => /[!！]{2,}$/.test(words.trim());

/** So long somebody who has lost somebody is spoken to gently, unless they laugh again. */
const MOURNING = 1500;
const graveTopics: Topic[] = ['crisis', 'grief', 'heartbreak'];
const brightTopics: Topic[] = ['joy', 'relief', 'laughter', 'joke', 'boredom'];

/** "Come here." is said on other occasions, too. */
const getLongest = (line: string): string =>
  line.split(' | ').reduce((one, other) => (other.length > one.length ? other : one));

/** The role has consoled the user for a loss not long ago. */
export function isConsoling(said: string, { answers }: Phrasebook): boolean {
  const recent = said.slice(-MOURNING);
  const findLast = (topics: Topic[]) =>
    Math.max(
      ...topics
        .flatMap((topic) => answers[topic])
        .map((line) => recent.lastIndexOf(getLongest(line))),
    );
  return findLast(graveTopics) > findLast(brightTopics);
}
