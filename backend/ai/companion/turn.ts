import { heavyTopics, recognise, subjects } from './phrases';
import type { Topic } from './phrases';
import { pick } from './pick';
import { readField } from './readPrompt';
import type { Situation } from './Situation';
import { ASKS_FOR_POST } from './requests';
import type { Said } from './Said';
import { findTopic, isFact } from './topics';

type Action = { type: string } & Record<string, unknown>;

/** Where the moments of all roles are remembered, so that friends do not post the same. */
const FEED = 'moments';

/** What the role could post next, and how good that would be. What it has posted before bores. */
function composePost({ system, phrases, words, facts, said }: Situation, all: Said): Action {
  const own = `${said}\n${readField(system, ['你的动态'])}`;
  const post = pick([...facts, ...phrases.moments], `${all.read(FEED)}\n${own}`);
  const worth = own.includes(post) ? 1 : 6;
  all.add(FEED, post);
  // Asked for, it is good enough to be posted at once.
  const isAskedFor = ASKS_FOR_POST.test(words);
  return { type: 'wx_post_draft', post_content: post, share_worthy: isAskedFor ? 8 : worth };
}

/** So many at once; the rest is still there when the role thinks again. */
const mostMemories = 2;

/** What the role has learned since it last thought, or else what was said last. */
function composeMemories(situation: Situation, isDemanded: boolean): Action[] {
  const { system, phrases, hearing, messages, told } = situation;
  const known = readField(system, ['记忆', '記憶']);
  const toMemory = (words: string, importance_score: number) => ({
    type: 'create_memory',
    memory_content: phrases.memory.replace('{words}', () => words.trim().slice(0, 200)),
    importance_score,
  });
  const facts = [
    ...messages.map((words) => words.replace(hearing.fillers, '')).toReversed(),
    ...told,
  ]
    .filter((words) => isFact(words, hearing) && !known.includes(words))
    .slice(0, mostMemories);
  if (facts.length > 0) return facts.map((words) => toMemory(words, 7));
  const newest = told.find((words) => !known.includes(words)) ?? messages.at(-1) ?? '';
  return isDemanded ? [toMemory(newest, 3)] : [];
}

/** What the role thinks while it answers: what the prompt demands, and what it learns. */
export function composeThoughts(situation: Situation, all: Said): Action[] {
  const { system, phrases, words, said } = situation;
  const rules = system.split('### [messages]')[0] ?? '';
  const isDemanded = (type: string) =>
    rules.split('\n').some((line) => line.includes('thoughts') && line.includes(type));
  return [
    isDemanded('change_tap_suffix') && {
      type: 'change_tap_suffix',
      suffix: pick(phrases.tapSuffixes, said),
    },
    ...composeMemories(situation, isDemanded('create_memory')),
    (ASKS_FOR_POST.test(words) || isDemanded('wx_post_draft')) && composePost(situation, all),
  ].filter((thought) => thought !== false);
}

/** Answers to what has happened on the moments feed, one for each event line of the prompt. */
export function composeReflection(situation: Situation, all: Said): Action[] {
  const events = situation.system.split('### 待处理事件')[1]?.split('\n') ?? [];
  return events.flatMap((line): Action[] => {
    const words = /】"(.*?)" \(/.exec(line)?.[1] ?? '';
    const commented = /动态ID: ([^,)\s]+)(?:, 评论ID: ([^,)\s]+))?\)/.exec(line);
    const posted = /【对方新动态】.*\(ID: ([^)\s]+)\)/.exec(line)?.[1];
    const id = commented?.[1] ?? posted;
    if (!id) return [];
    const comment_content = composeComment(words, situation, all.read(id), !!commented);
    all.add(id, comment_content);
    const comment = { type: 'wx_comment', id, comment_content };
    if (posted) return [{ type: 'wx_like', id }, comment];
    return [commented?.[2] ? { ...comment, reply_to: commented[2] } : comment];
  });
}

/** To a moment, or to what the user has said about one of the role's own. */
function composeComment(
  words: string,
  { phrases }: Situation,
  said: string,
  isReply: boolean,
): string {
  const topic = findTopic(words, (recognise(words, phrases) ?? phrases).hearing);
  const usual = isReply ? phrases.commentReplies : phrases.comments;
  if (!topic || !(isReply ? repliedTo : commentedOn).has(topic)) return pick(usual, said);
  // What the role would begin with in a chat.
  const others = heavyTopics.has(topic) ? phrases.comforting : usual;
  const beginnings = [...phrases.answers[topic], ...others].map((line) => line.split(' | ')[0]!);
  return pick(beginnings, said);
}

const commentedOn = new Set<Topic>([...heavyTopics, ...subjects, 'joy', 'tiredness']);
const repliedTo = new Set<Topic>([...heavyTopics, 'thanks', 'laughter', 'affection', 'compliment']);
