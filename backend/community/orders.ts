/*
 * Turns a user's request for posts or comments into an order for `generate`. What exists already,
 * the number of new texts and the price are all settled before the background work starts. The
 * `store` callbacks run later, inside a transaction of `generate`, and use those same numbers.
 */
import type { BotRow } from '../bots/bots';
import type { Context } from '../context';
import type { UserRequest } from '../http/route';
import { readCommunity } from './communities';
import { generate } from './generate';
import { communityLines } from './lines';
import { commentLimit } from './posts';
import type { PostRow } from './posts';
import { storeComments, storePosts } from './storeWritten';

export const postModes = ['MIXED', 'CHARACTER', 'NPC'] as const;

/** The app shows these prices to its users. */
const prices = { MIXED: 10, CHARACTER: 4, NPC: 8, comments: 5 };

/** If a post has little room left, fewer comments are written and the price is lower. */
const priceOfComments = (room: number) => Math.min(prices.comments, room);

/**
 * Returns `least` or one more, with equal odds: `either(4)` is 4 or 5.
 */
const either = (least: number) => least + Math.round(Math.random());

/** Orders new posts. The first ones are free until a generation has succeeded. */
export function orderPosts(
  context: Context,
  { userId, locale }: UserRequest,
  bot: BotRow,
  mode: (typeof postModes)[number],
) {
  const { db } = context;
  // Hidden posts are included, because the query does not filter on `hidden`.
  const before = db
    .prepare('SELECT text FROM community_posts WHERE bot_id = ? ORDER BY id DESC LIMIT 40')
    .pluck()
    .all(bot.id) as string[];
  // `author` is the operator and value of an SQL comparison, pasted into the query as it is. Pass
  // only text that is written in the code.
  const countBy = (author: string) =>
    db
      .prepare(`SELECT count(*) FROM community_posts WHERE bot_id = ? AND author ${author}`)
      .pluck()
      .get(bot.id) as number;
  const told = { byRole: countBy("= 'role'"), byOthers: countBy("<> 'role'") };
  const byRole = mode === 'NPC' ? 0 : either(1);
  const byOthers = mode === 'CHARACTER' ? 0 : either(4);
  return generate(context, userId, {
    bot,
    locale,
    path: `/v1/ai-community/${bot.id}/posts/generate`,
    price: readCommunity(context, bot.id).has_begun ? prices[mode] : 0,
    billTitle: communityLines[locale].bills.posts,
    task: { posts: { byRole, byOthers, before: told }, before },
    store: ({ posts }) => {
      // `generate` treats false as a failure, so the bill is not made final and `has_begun` stays
      // as it was.
      if (posts.length === 0) return false;
      storePosts(context, bot, locale, posts.slice(0, byRole + byOthers));
      // Runs in the same transaction as the storing of the posts, so the free start ends only if
      // they were saved.
      db.prepare('UPDATE communities SET has_begun = 1 WHERE bot_id = ?').run(bot.id);
      return true;
    },
  });
}

export function orderComments(
  context: Context,
  { userId, locale }: UserRequest,
  bot: BotRow,
  post: PostRow,
) {
  const written = context.db
    .prepare('SELECT text, created_at FROM community_comments WHERE post_id = ? ORDER BY id DESC')
    .all(post.id) as { text: string; created_at: number }[];
  const { author_name: author, text } = post;
  const room = commentLimit - post.comment_count;
  // The sum is 3, 4 or 5 before the limit. With room for 2, the count is 2 and the price is 2 as
  // well.
  const count = Math.min(either(3) + either(0), room);
  return generate(context, userId, {
    bot,
    locale,
    path: `/v1/ai-community/${bot.id}/posts/${post.id}/comments/generate`,
    price: priceOfComments(room),
    billTitle: communityLines[locale].bills.comments,
    task: { comments: { count, author, text }, before: written.map((comment) => comment.text) },
    store: ({ comments }) => {
      // The rows are sorted newest first, so this is the time of the latest comment, or that of
      // the post if it has none.
      const since = written[0]?.created_at ?? post.created_at;
      storeComments(context, bot, locale, { id: post.id, since }, comments.slice(0, count));
      return comments.length > 0;
    },
  });
}
