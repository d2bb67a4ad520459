import type { RoleRow } from '../bots/bots';
import type { BackendContext } from '../context';
import type { GeneratedPostsAndComments } from './communityBrief';
import { fictionalUserIds } from './texts';
import { getFictionalUserNames } from './neighbours';
import { parseRoleFields } from './posts';
import type { Locale } from '../http/texts';

type GeneratedComment = GeneratedPostsAndComments['comments'][number];

const MAX_BACKDATING_OF_NEW_POSTS_MS = 6 * 60 * 60_000;
const randomInteger = (min: number, max: number) =>
  min + Math.floor(Math.random() * (max - min + 1));

/** Models write "noa" or "@Noa" when they mean "Noa". */
const normalizeName = (name: string) => name.replace(/^@/, '').trim().toLowerCase();

/**
 * Returns the id and the name of a comment's author: the role, or a neighbour (another character in
 * the role's community). If the model has written an unknown name, chooses a neighbour.
 */
function findAuthor(bot: RoleRow, locale: Locale, { author, text }: GeneratedComment) {
  const { nickname = '' } = parseRoleFields(bot);
  const isAuthor = (name: string) => normalizeName(name) === normalizeName(author);
  if (isAuthor(nickname)) return ['role', nickname] as const;
  const names = getFictionalUserNames(locale, nickname);
  const id =
    fictionalUserIds.find((known) => isAuthor(names[known])) ??
    fictionalUserIds[text.length % fictionalUserIds.length] ??
    'june';
  return [id, names[id]] as const;
}

/** Stores comments with times that are spread between the last comment and now. */
export function storeComments(
  { db, now }: BackendContext,
  bot: RoleRow,
  locale: Locale,
  post: { id: number | bigint; since: number },
  comments: GeneratedComment[],
): void {
  const insert = db.prepare(
    `INSERT INTO community_comments (post_id, author, author_name, text, created_at)
     VALUES (?, ?, ?, ?, ?)`,
  );
  const step = Math.max(0, now() - post.since) / (comments.length + 1);
  comments.forEach((comment, index) =>
    insert.run(
      post.id,
      ...findAuthor(bot, locale, comment),
      comment.text,
      Math.round(post.since + step * (index + 1)),
    ),
  );
}

/** Stores new posts. They appear above the existing posts, in the order of `posts`. */
export function storePosts(
  context: BackendContext,
  bot: RoleRow,
  locale: Locale,
  posts: GeneratedPostsAndComments['posts'],
): void {
  const { db, now } = context;
  const newest = db
    .prepare('SELECT coalesce(max(created_at), 0) FROM community_posts WHERE bot_id = ?')
    .pluck()
    .get(bot.id) as number;
  const step =
    Math.min(MAX_BACKDATING_OF_NEW_POSTS_MS, Math.max(0, now() - newest)) / (posts.length + 1);
  const insert = db.prepare(
    `INSERT INTO community_posts
     (bot_id, author, author_name, text, created_at, likes, onlookers)
     VALUES (?, ?, ?, ?, ?, ?, ?)`,
  );
  posts.toReversed().forEach((post, index) => {
    const since = Math.round(now() - step * (posts.length - index - 0.5));
    const author = findAuthor(bot, locale, post);
    const { lastInsertRowid: id } = insert.run(
      ...[bot.id, ...author, post.text, since],
      ...[randomInteger(12, 240), randomInteger(3, 30)],
    );
    storeComments(context, bot, locale, { id, since }, post.comments);
  });
}
