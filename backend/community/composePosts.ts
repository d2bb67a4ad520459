import { createHash } from 'node:crypto';
import { phrasebooks } from '../ai/companion/phrases';
import { getFirstParagraphSentences } from '../ai/companion/sentences';
import type { PostOrCommentWritingTask } from './communityBrief';
import { communityTexts, fictionalUserIds, parsePostsWithComments } from './texts';
import type { PostOrComment, PostWithComments } from './texts';
import { communityScenes, parseActions } from './scenes';

/**
 * How many posts can be about the same activity, such as dancing without music. Each of these posts
 * is about a different person.
 */
const MAX_POSTS_PER_ACTIVITY = 5;

const hash = (text: string): string => createHash('md5').update(text).digest('hex');

/** Shuffles items. The order is always the same for a role, but differs between roles. */
const shuffleForRole = <Item>(roleId: string, items: readonly Item[]): Item[] =>
  items
    .map((item, index) => ({ item, sortKey: hash(`${roleId} ${items.length} ${index}`) }))
    .sort((a, b) => (a.sortKey < b.sortKey ? -1 : 1))
    .map(({ item }) => item);

function interleave<Item>(first: Item[], second: Item[]): Item[] {
  const length = Math.max(first.length, second.length);
  return Array.from({ length }, (_, index) => [first[index], second[index]])
    .flat()
    .filter((item) => item !== undefined);
}

const getItemCyclically = <Item>(items: readonly Item[], index: number): Item =>
  items[index % items.length] as Item;

/** Returns the space between words. Empty for Chinese and Japanese, which have no spaces. */
const getWordSeparator = (text = ''): string => (/[\u3040-\u9fff]/.test(text) ? '' : ' ');

const joinSentences = (sentences: string[]): string =>
  sentences.join(getWordSeparator(sentences[0]));

/**
 * Finds the sentences in the persona that describe the role, and converts them to the first person.
 */
function findRoleFacts({ language, role }: PostOrCommentWritingTask): string[] {
  const { toFirstPerson } = phrasebooks[language];
  const sentences = getFirstParagraphSentences(role.about);
  const isAboutRole = (sentence = '') => toFirstPerson(sentence) !== sentence;
  // If the first sentence cannot be converted to the first person, the rest of the persona probably
  // cannot be converted either, for example because of its language. So use none of its sentences.
  if (!isAboutRole(sentences[0])) return [];
  const canOmitPronouns = /[\u3040-\u9fff\uac00-\ud7af]/.test(sentences[0] ?? '');
  return sentences
    .filter((sentence) => canOmitPronouns || isAboutRole(sentence))
    .map((sentence) => toFirstPerson(sentence))
    .map((sentence) => sentence.charAt(0).toUpperCase() + sentence.slice(1));
}

function composePostsWithFactsAboutRole(brief: PostOrCommentWritingTask): PostWithComments[] {
  const { id } = brief.role;
  const { confessions } = communityScenes[brief.language];
  const leads = shuffleForRole(id, confessions.leads);
  const replies = shuffleForRole(id, confessions.replies);
  const shuffledFictionalUserIds = shuffleForRole(id, fictionalUserIds);
  return shuffleForRole(id, findRoleFacts(brief)).map((fact, index) => ({
    author: 'role',
    text: joinSentences([getItemCyclically(leads, index), fact]),
    comments: [0, 1, 2].map((offset) => ({
      author: getItemCyclically(shuffledFictionalUserIds, index + offset),
      text: getItemCyclically(replies, index * 3 + offset),
    })),
  }));
}

/** For variety, posts mention a time, a place, both of these, or neither. */
const shouldMentionTime = (index: number) => index % 4 === 0 || index % 4 === 3;
const shouldMentionPlace = (index: number) => index % 4 < 2;

/**
 * Composes posts about strangers, such as "The postman is dancing". No stranger does the same thing
 * twice.
 */
function composeEverydayPosts({ language, role }: PostOrCommentWritingTask): {
  byOthers: PostWithComments[];
  byRole: PostWithComments[];
} {
  const scenes = communityScenes[language];
  const people = shuffleForRole(role.id, scenes.people);
  const times = shuffleForRole(role.id, scenes.times);
  const places = shuffleForRole(role.id, scenes.places);
  const actions = shuffleForRole(role.id, parseActions(scenes.actions));
  const generalComments = shuffleForRole(role.id, communityTexts[language].generalComments);
  const shuffledFictionalUserIds = shuffleForRole(role.id, fictionalUserIds);

  const composeEverydayPost = (index: number, by: PostOrComment['author']): PostWithComments => {
    const round = Math.floor(index / people.length);
    const action = getItemCyclically(actions, index + round);
    const sentences: string[] = [];
    if (shouldMentionTime(index)) sentences.push(getItemCyclically(times, index));
    if (shouldMentionPlace(index)) sentences.push(getItemCyclically(places, index + round));
    sentences.push(getItemCyclically(people, index) + getWordSeparator(action.text) + action.text);
    sentences.push(
      getItemCyclically(scenes.asides[by], Math.floor(index / shuffledFictionalUserIds.length)),
    );

    const commenters = shuffledFictionalUserIds.filter((neighbour) => neighbour !== by);
    const comments = [
      getItemCyclically(action.comments, round),
      getItemCyclically(action.comments, round + 1),
      getItemCyclically(generalComments, index),
    ];
    return {
      author: by,
      text: joinSentences(sentences),
      comments: comments.map((text, offset) => ({
        author: getItemCyclically(commenters, index + offset),
        text,
      })),
    };
  };
  const otherCount = MAX_POSTS_PER_ACTIVITY * people.length;
  return {
    byOthers: Array.from({ length: otherCount }, (_, index) =>
      composeEverydayPost(index, getItemCyclically(shuffledFictionalUserIds, index)),
    ),
    byRole: people.map((_, index) => composeEverydayPost(otherCount + index, 'role')),
  };
}

/**
 * Returns the next posts of a community. All possible posts have a fixed order, so that no post is
 * repeated. Returns an empty array when all posts have been used.
 */
export function composePosts(brief: PostOrCommentWritingTask): PostWithComments[] {
  const { posts: wanted, role, before } = brief;
  if (!wanted) return [];
  const prepared = shuffleForRole(
    role.id,
    parsePostsWithComments(communityTexts[brief.language].threads),
  );
  const byRole = prepared.filter(({ author }) => author === 'role');
  const byOthers = prepared.filter(({ author }) => author !== 'role');
  // Begin the posts by other characters with a post that mentions the role, so that even a short
  // list has a mention.
  const mentioning = byOthers.filter(({ text }) => text.includes('@{name}')).slice(0, 1);
  const notMentioning = byOthers.filter((thread) => !mentioning.includes(thread));
  const scenes = composeEverydayPosts(brief);

  const takeNext = (threads: PostWithComments[], writtenCount: number, count: number) =>
    threads
      .slice(writtenCount)
      .filter(({ text }) => !before.includes(text.replaceAll('{name}', role.name)))
      .slice(0, count);
  return [
    ...takeNext(
      [...interleave(composePostsWithFactsAboutRole(brief), byRole), ...scenes.byRole],
      wanted.before.byRole,
      wanted.byRole,
    ),
    ...takeNext(
      interleave([...mentioning, ...notMentioning], scenes.byOthers),
      wanted.before.byOthers,
      wanted.byOthers,
    ),
  ];
}
