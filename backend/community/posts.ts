/*
 * Reads the posts and comments of a role's community from the database and converts the rows to
 * the shapes that the app expects. The queries for posts share one SQL fragment, which limits them
 * to one role and leaves out hidden posts. Both lists are paged by id and fetch one row more than
 * they return, to learn whether another page exists.
 */
import type {
  ServerCommunityAuthor,
  ServerCommunityComment,
  ServerCommunityPost,
} from '@/community/api';
import type { RoleRow } from '../bots/bots';
import type { RoleFields } from '../bots/botRecord';
import type { BackendContext } from '../context';
import { addServerOrigin } from '../files/fileUrls';
import { notFound } from '../http/errors';

export const MAX_COMMENTS_PER_POST = 50;

interface PostOrCommentRow {
  id: number;
  /** "role" if the role itself is the author. Otherwise, the id of a fictional user. */
  author: string;
  author_name: string;
  text: string;
  created_at: number;
}

export interface PostRow extends PostOrCommentRow {
  likes: number;
  liked: number;
  favorited: number;
  /**
   * An invented number, which makes the post look more popular. The app shows the sum of `onlookers`
   * and `comment_count` as the number of comments.
   */
  onlookers: number;
  comment_count: number;
}

/**
 * Ends inside the WHERE clause, so callers add further conditions with AND, and the first bound
 * value must be the role's id. Hidden comments are not counted, so hiding one makes room for
 * another.
 */
const SELECT_POSTS_SQL = `
  SELECT *, (
    SELECT count(*) FROM community_comments WHERE post_id = community_posts.id AND hidden = 0
  ) AS comment_count
  FROM community_posts WHERE bot_id = ? AND hidden = 0`;

export const parseRoleFields = (bot: RoleRow) => JSON.parse(bot.record) as RoleFields;

function convertAuthorForApp(
  origin: string,
  bot: RoleRow,
  row: PostOrCommentRow,
): ServerCommunityAuthor {
  // Fictional users keep the name that was stored with the row. The role gets its nickname and
  // avatar from its current record, so a renamed role also appears under the new name on old
  // posts.
  if (row.author !== 'role') {
    return {
      identity: { type: 'NPC', id: row.author },
      nickname: row.author_name,
      avatar: addServerOrigin(origin, `/storage/demo/neighbour-${row.author}.jpg`),
    };
  }
  const { nickname, avatar } = parseRoleFields(bot);
  return {
    identity: { type: 'BOT', id: bot.id },
    nickname: nickname ?? row.author_name,
    avatar: addServerOrigin(origin, avatar) ?? null,
  };
}

/**
 * The user's own like is kept apart from `likes` and added here: 12 likes and `liked` 1 give 13.
 * In the same way, 3 comments and 20 onlookers are displayed as 23.
 */
const convertPostForApp = (origin: string, bot: RoleRow, row: PostRow): ServerCommunityPost => ({
  id: String(row.id),
  author: convertAuthorForApp(origin, bot, row),
  text: row.text,
  createdAt: new Date(row.created_at).toISOString(),
  likeCount: row.likes + row.liked,
  commentCount: row.comment_count,
  displayCommentCount: row.comment_count + row.onlookers,
  likedByMe: row.liked === 1,
  favoritedByMe: row.favorited === 1,
});

/**
 * Returns a page of posts, newest first. The cursor is the id of the last post on the previous
 * page.
 */
export function getPostsForApp(
  { db }: BackendContext,
  origin: string,
  bot: RoleRow,
  { cursor = Number.MAX_SAFE_INTEGER, isOwn: isByRole = false },
) {
  const size = 10;
  // With ids 25 to 1, the first query returns 25 to 15. The page shows 25 to 16 and its cursor is
  // "16", so the next page starts at 15.
  const rows = db
    .prepare(
      `${SELECT_POSTS_SQL} AND id < ? ${isByRole ? `AND author = 'role'` : ''} ORDER BY id DESC LIMIT ?`,
    )
    .all(bot.id, cursor, size + 1) as PostRow[];
  const items = rows.slice(0, size).map((row) => convertPostForApp(origin, bot, row));
  const hasMore = rows.length > size;
  return { items, hasMore, nextCursor: hasMore ? (items.at(-1)?.id ?? null) : null };
}

/**
 * A post that is hidden, belongs to another role or does not exist leads to the same error.
 */
export function getPostRowOrThrow({ db }: BackendContext, bot: RoleRow, id: string): PostRow {
  const row = db.prepare(`${SELECT_POSTS_SQL} AND id = ?`).get(bot.id, id) as PostRow | undefined;
  if (!row) throw notFound('CommunityPostNotFound');
  return row;
}

export const getPostForApp = (context: BackendContext, origin: string, bot: RoleRow, id: string) =>
  convertPostForApp(origin, bot, getPostRowOrThrow(context, bot, id));

/** Returns a page of comments, oldest first. */
export function getCommentsForApp(
  context: BackendContext,
  origin: string,
  bot: RoleRow,
  post: PostRow,
  { cursor = 0, limit = MAX_COMMENTS_PER_POST },
) {
  const rows = context.db
    .prepare(
      `SELECT * FROM community_comments
       WHERE post_id = ? AND hidden = 0 AND id > ? ORDER BY id LIMIT ?`,
    )
    .all(post.id, cursor, limit + 1) as PostOrCommentRow[];
  const items = rows.slice(0, limit).map((row): ServerCommunityComment => ({
    id: String(row.id),
    author: convertAuthorForApp(origin, bot, row),
    body: row.text,
    createdAt: new Date(row.created_at).toISOString(),
  }));
  // Both numbers come from `post`, so they are as old as that row. With 47 visible comments, 3
  // more fit.
  return {
    items,
    nextCursor: rows.length > limit ? (items.at(-1)?.id ?? null) : null,
    commentCount: post.comment_count,
    remainingCommentCapacity: Math.max(0, MAX_COMMENTS_PER_POST - post.comment_count),
  };
}
