import { painfulTopics, recognizeLanguage, subjectTopics } from './phrases';
import type { Topic } from './phrases';
import { pickUnusedLine } from './pickUnusedLine';
import { getPromptField } from './getPromptField';
import { MOMENT_REQUEST_PATTERN } from './roleActionsByTesterCommand';
import type { RoleMessageHistory } from './RoleMessageHistory';
import type { ParsedPrompt } from './ParsedPrompt';
import { findTopic, isLastingFact } from './topics';

type RoleAction = { type: string } & Record<string, unknown>;

/**
 * The key in `RoleMessageHistory` for the posts of all roles. With a separate key for each role, a
 * role could repeat another role's post.
 */
const MOMENTS_HISTORY_KEY = 'moments';

/**
 * How much a role wants to publish a post in the feed, from 0 to 10. If the user has asked for the
 * post, the score is so high that the app publishes the post immediately.
 */
const MOMENT_PUBLISHING_SCORES = { requested: 8, new: 6, repeated: 1 };

/** Writes the role's next post and rates how much the role wants to share it. */
function composeMoment(
  { system, phrases, text, facts, spokenBefore }: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): RoleAction {
  const own = `${spokenBefore}\n${getPromptField(system, ['你的动态'])}`;
  const post = pickUnusedLine(
    [...facts, ...phrases.moments],
    `${roleMessageHistory.read(MOMENTS_HISTORY_KEY)}\n${own}`,
  );
  roleMessageHistory.add(MOMENTS_HISTORY_KEY, post);
  const score = own.includes(post)
    ? MOMENT_PUBLISHING_SCORES.repeated
    : MOMENT_PUBLISHING_SCORES.new;
  const isRequested = MOMENT_REQUEST_PATTERN.test(text);
  return {
    type: 'wx_post_draft',
    post_content: post,
    share_worthy: isRequested ? MOMENT_PUBLISHING_SCORES.requested : score,
  };
}

/**
 * Limits for the memories that a role saves with one reply. Later replies can save the remaining
 * facts, because the prompt still contains the user's messages.
 */
const MAX_MEMORIES = 2;
const MAX_MEMORY_LENGTH = 200;

/**
 * Returns memories of new facts about the user. If there are no new facts but the prompt requires a
 * memory (`isRequiredByPrompt`), returns one of the user's statements instead.
 */
function composeSaveMemoryActions(prompt: ParsedPrompt, isRequiredByPrompt: boolean): RoleAction[] {
  const { system, phrases, patterns, messages, statements } = prompt;
  const known = getPromptField(system, ['记忆', '記憶']);
  const toMemory = (text: string, importance: number): RoleAction => ({
    type: 'create_memory',
    memory_content: phrases.memory.replace('{words}', () =>
      text.trim().slice(0, MAX_MEMORY_LENGTH),
    ),
    importance_score: importance,
  });
  const newest = messages.map((text) => text.replace(patterns.fillers, '')).toReversed();
  const facts = [...newest, ...statements]
    .filter((text) => isLastingFact(text, patterns) && !known.includes(text))
    .slice(0, MAX_MEMORIES);
  if (facts.length > 0) return facts.map((fact) => toMemory(fact, 7));
  if (!isRequiredByPrompt) return [];
  const statement = statements.find((text) => !known.includes(text)) ?? messages.at(-1) ?? '';
  return [toMemory(statement, 3)];
}

/**
 * Returns new memories and, if requested, a post in the feed and a new nudge suffix. When the user
 * nudges the role, the chat shows this suffix after the role's name, for example "on the nose".
 */
export function composeMemoryAndPostActions(
  prompt: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): RoleAction[] {
  const { system, phrases, text, spokenBefore } = prompt;
  const rules = (system.split('### [messages]')[0] ?? '').split('\n');
  const isRequiredByPrompt = (type: string) =>
    rules.some((rule) => rule.includes('thoughts') && rule.includes(type));

  const thoughts = composeSaveMemoryActions(prompt, isRequiredByPrompt('create_memory'));
  if (isRequiredByPrompt('change_tap_suffix')) {
    thoughts.unshift({
      type: 'change_tap_suffix',
      suffix: pickUnusedLine(phrases.nudgeSuffixes, spokenBefore),
    });
  }
  if (MOMENT_REQUEST_PATTERN.test(text) || isRequiredByPrompt('wx_post_draft')) {
    thoughts.push(composeMoment(prompt, roleMessageHistory));
  }
  return thoughts;
}

/**
 * Returns the role's reactions to new posts and comments in the feed. The prompt contains one line
 * for each post or comment.
 */
export function likeOrCommentOnMoments(
  prompt: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): RoleAction[] {
  const events = prompt.system.split('### 待处理事件')[1]?.split('\n') ?? [];
  return events.flatMap((event) => likeOrCommentOnMoment(event, prompt, roleMessageHistory));
}

function likeOrCommentOnMoment(
  event: string,
  prompt: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): RoleAction[] {
  const text = /】"(.*?)" \(/.exec(event)?.[1] ?? '';
  const postId = /【对方新动态】.*\(ID: ([^)\s]+)\)/.exec(event)?.[1];
  if (postId) {
    return [
      { type: 'wx_like', id: postId },
      composeMomentComment(text, postId, 'comment', prompt, roleMessageHistory),
    ];
  }
  const [, ownPostId, commentId] =
    /动态ID: ([^,)\s]+)(?:, 评论ID: ([^,)\s]+))?\)/.exec(event) ?? [];
  if (!ownPostId) return [];
  const reply = composeMomentComment(text, ownPostId, 'reply', prompt, roleMessageHistory);
  return [commentId ? { ...reply, reply_to: commentId } : reply];
}

const POST_TOPICS_WITH_SPECIAL_COMMENT = new Set<Topic>([
  ...painfulTopics,
  ...subjectTopics,
  'joy',
  'tiredness',
]);
const COMMENT_TOPICS_WITH_SPECIAL_REPLY = new Set<Topic>([
  ...painfulTopics,
  'thanks',
  'laughter',
  'affection',
  'compliment',
]);

/** Writes a comment on the user's post, or a reply to the user's comment on the role's post. */
function composeMomentComment(
  text: string,
  postId: string,
  kind: 'comment' | 'reply',
  { phrases }: ParsedPrompt,
  roleMessageHistory: RoleMessageHistory,
): RoleAction {
  const topic = findTopic(text, (recognizeLanguage(text, phrases) ?? phrases).patterns);
  const topics =
    kind === 'reply' ? COMMENT_TOPICS_WITH_SPECIAL_REPLY : POST_TOPICS_WITH_SPECIAL_COMMENT;
  const general = kind === 'reply' ? phrases.commentReplies : phrases.comments;
  const fallback = topic && painfulTopics.has(topic) ? phrases.comforting : general;
  const lines = topic && topics.has(topic) ? [...phrases.answers[topic], ...fallback] : general;
  const firstBubbles = lines.map((line) => line.split(' | ')[0] ?? '');
  const comment = pickUnusedLine(firstBubbles, roleMessageHistory.read(postId));
  roleMessageHistory.add(postId, comment);
  return { type: 'wx_comment', id: postId, comment_content: comment };
}
