import { createHash } from 'node:crypto';
import { phrasebooks } from '../ai/companion/phrases';
import { readFirstParagraph } from '../ai/companion/sentences';
import type { Brief } from './brief';
import { communityLines, neighbourIds, readTalk } from './lines';
import type { Line, Thread } from './lines';
import { communityScenes, readDeeds } from './scenes';

/** So many people are seen doing the same thing; one more would be no news. */
const ROUNDS = 5;

const scatter = (text: string): string => createHash('md5').update(text).digest('hex');

/** Always the same order for the same role, and another one for the next role. */
const orderFor = <Item>(role: string, items: readonly Item[]): Item[] =>
  items
    .map((item, at) => ({ item, place: scatter(`${role} ${items.length} ${at}`) }))
    .sort((a, b) => (a.place < b.place ? -1 : 1))
    .map(({ item }) => item);

const takeTurns = <Item>(some: Item[], others: Item[]): Item[] =>
  Array.from({ length: Math.max(some.length, others.length) }, (_, at) => [some[at], others[at]])
    .flat()
    .filter((item) => item !== undefined);

const at = <Item>(items: readonly Item[], place: number): Item =>
  items[place % items.length] as Item;

/** Sentences follow one another without a blank in Chinese and Japanese. */
const join = (sentences: string[]): string =>
  sentences.join(/[\u3040-\u9fff]/.test(sentences[0] ?? '') ? '' : ' ');

/** What the persona tells of the role's life, as the role itself would say it. */
function findFacts({ language, role }: Brief): string[] {
  const { toFirstPerson } = phrasebooks[language];
  const sentences = readFirstParagraph(role.about);
  const isAboutRole = (sentence = '') => toFirstPerson(sentence) !== sentence;
  // A persona that speaks otherwise, or another language, cannot be said aloud.
  if (!isAboutRole(sentences[0])) return [];
  const leavesPronounsOut = /[\u3040-\u9fff\uac00-\ud7af]/.test(sentences[0] ?? '');
  return sentences
    .filter((sentence) => leavesPronounsOut || isAboutRole(sentence))
    .map((sentence) => toFirstPerson(sentence))
    .map((sentence) => sentence.charAt(0).toUpperCase() + sentence.slice(1));
}

function composeConfessions(brief: Brief): Thread[] {
  const { id } = brief.role;
  const { leads, replies } = communityScenes[brief.language].confessions;
  const [ownLeads, ownReplies] = [orderFor(id, leads), orderFor(id, replies)];
  const speakers = orderFor(id, neighbourIds);
  return orderFor(id, findFacts(brief)).map((fact, place) => ({
    by: 'role',
    text: join([at(ownLeads, place), fact]),
    comments: [0, 1, 2].map((offset) => ({
      by: at(speakers, place + offset),
      text: at(ownReplies, place * 3 + offset),
    })),
  }));
}

/** Nobody begins every post alike: some tell when it was, some where, some both or neither. */
const tellsWhen = (place: number) => place % 4 === 0 || place % 4 === 3;
const tellsWhere = (place: number) => place % 4 < 2;

/** Each of those who can be seen does each thing once, and no two posts in a row are alike. */
function composeScenes({ language, role: { id } }: Brief): {
  byOthers: Thread[];
  byRole: Thread[];
} {
  const scenes = communityScenes[language];
  const [who, times, places] = [scenes.who, scenes.times, scenes.places].map((parts) =>
    orderFor(id, parts),
  ) as [string[], string[], string[]];
  const deeds = orderFor(id, readDeeds(scenes.deeds));
  const remarks = orderFor(id, communityLines[language].more);
  const speakers = orderFor(id, neighbourIds);

  const compose = (place: number, by: Line['by']): Thread => {
    const round = Math.floor(place / who.length);
    const deed = at(deeds, place + round);
    const blank = /[\u3040-\u9fff]/.test(deed.text) ? '' : ' ';
    const others = speakers.filter((speaker) => speaker !== by);
    return {
      by,
      text: join([
        ...(tellsWhen(place) ? [at(times, place)] : []),
        ...(tellsWhere(place) ? [at(places, place + round)] : []),
        at(who, place) + blank + deed.text,
        at(scenes.asides[by], Math.floor(place / speakers.length)),
      ]),
      comments: [at(deed.comments, round), at(deed.comments, round + 1), at(remarks, place)].map(
        (text, offset) => ({ by: at(others, place + offset), text }),
      ),
    };
  };
  const numbers = [...who.keys()];
  return {
    byOthers: Array.from({ length: ROUNDS * who.length }, (_, place) =>
      compose(place, at(speakers, place)),
    ),
    byRole: numbers.map((place) => compose(ROUNDS * who.length + place, 'role')),
  };
}

/**
 * The next posts of a community. Everything that can be told around a role has its place in a row,
 * so that nothing comes twice, and nothing at all when the end is reached.
 */
export function composePosts(brief: Brief): Thread[] {
  const { posts: wanted, role, before } = brief;
  if (!wanted) return [];
  const threads = orderFor(role.id, readTalk(communityLines[brief.language].talk));
  const mention = threads.find(({ by, text }) => by !== 'role' && text.includes('@{name}'));
  const [own, others] = [true, false].map((isOwn) =>
    threads.filter((thread) => (thread.by === 'role') === isOwn && thread !== mention),
  ) as [Thread[], Thread[]];
  const scenes = composeScenes(brief);

  const next = (row: Thread[], told: number, count: number) =>
    row
      .slice(told)
      .filter(({ text }) => !before.includes(text.replaceAll('{name}', role.name)))
      .slice(0, count);
  return [
    ...next(
      [...takeTurns(composeConfessions(brief), own), ...scenes.byRole],
      wanted.before.byRole,
      wanted.byRole,
    ),
    ...next(
      takeTurns([...(mention ? [mention] : []), ...others], scenes.byOthers),
      wanted.before.byOthers,
      wanted.byOthers,
    ),
  ];
}
