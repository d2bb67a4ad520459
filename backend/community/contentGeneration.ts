import type { RoleRow } from '../bots/bots';
import type { BackendContext } from '../context';
import type { UserRequest } from '../http/route';
import { getOrCreateCommunity } from './communities';
import { startPostOrCommentGeneration } from './startPostOrCommentGeneration';
import { communityTexts } from './texts';
import { MAX_COMMENTS_PER_POST } from './posts';
import type { PostRow } from './posts';
import { storeComments, storePosts } from './storeContent';

export const newPostAuthorOptions = ['MIXED', 'CHARACTER', 'NPC'] as const;

/**
 * Prices in Pirra, the app's currency. The role writes `CHARACTER` posts, and invented people write
 * `NPC` posts. If you change a price, also change the price that the app shows (`src/community/`).
 */
const GENERATION_PRICES = { MIXED: 10, CHARACTER: 4, NPC: 8, comments: 5 };

/**
 * Returns the price for new comments. The price is lower if the post has almost reached its maximum
 * number of comments.
 */
const getCommentGenerationPrice = (maxNewComments: number) =>
  Math.min(GENERATION_PRICES.comments, maxNewComments);

const randomlyAddOne = (min: number) => min + Math.round(Math.random());

/**
 * Starts generating new posts in the background. The user pays for them, except for the first posts
 * of a community.
 */
export function startPostGeneration(
  context: BackendContext,
  { userId, locale }: UserRequest,
  bot: RoleRow,
  mode: (typeof newPostAuthorOptions)[number],
) {
  const { db } = context;
  const before = db
    .prepare('SELECT text FROM community_posts WHERE bot_id = ? ORDER BY id DESC LIMIT 40')
    .pluck()
    .all(bot.id) as string[];
  const countPosts = (author: string) =>
    db
      .prepare(`SELECT count(*) FROM community_posts WHERE bot_id = ? AND author ${author}`)
      .pluck()
      .get(bot.id) as number;
  const existingCounts = { byRole: countPosts("= 'role'"), byOthers: countPosts("<> 'role'") };
  const byRole = mode === 'NPC' ? 0 : randomlyAddOne(1);
  const byOthers = mode === 'CHARACTER' ? 0 : randomlyAddOne(4);
  return startPostOrCommentGeneration(context, userId, {
    bot,
    locale,
    path: `/v1/ai-community/${bot.id}/posts/generate`,
    price: getOrCreateCommunity(context, bot.id).has_begun ? GENERATION_PRICES[mode] : 0,
    billTitle: communityTexts[locale].bills.posts,
    task: { posts: { byRole, byOthers, before: existingCounts }, before },
    store: ({ posts }) => {
      if (posts.length === 0) return false;
      storePosts(context, bot, locale, posts.slice(0, byRole + byOthers));
      db.prepare('UPDATE communities SET has_begun = 1 WHERE bot_id = ?').run(bot.id);
      return true;
    },
  });
}

export function startCommentGeneration(
  context: BackendContext,
  { userId, locale }: UserRequest,
  bot: RoleRow,
  post: PostRow,
) {
  const existingComments = context.db
    .prepare('SELECT text, created_at FROM community_comments WHERE post_id = ? ORDER BY id DESC')
    .all(post.id) as { text: string; created_at: number }[];
  const { author_name: author, text } = post;
  const maxNewComments = MAX_COMMENTS_PER_POST - post.comment_count;
  const count = Math.min(randomlyAddOne(3) + randomlyAddOne(0), maxNewComments);
  return startPostOrCommentGeneration(context, userId, {
    bot,
    locale,
    path: `/v1/ai-community/${bot.id}/posts/${post.id}/comments/generate`,
    price: getCommentGenerationPrice(maxNewComments),
    billTitle: communityTexts[locale].bills.comments,
    task: {
      comments: { count, author, text },
      before: existingComments.map((comment) => comment.text),
    },
    store: ({ comments }) => {
      const since = existingComments[0]?.created_at ?? post.created_at;
      storeComments(context, bot, locale, { id: post.id, since }, comments.slice(0, count));
      return comments.length > 0;
    },
  });
}
