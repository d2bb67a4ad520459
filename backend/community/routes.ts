/*
 * Defines the HTTP routes of a role's community: its settings, posts, likes, favorites and
 * comments. Each handler runs only after the role has been looked up for the signed-in user, and
 * posts are then looked up within that role. Reading is left to the functions for posts and
 * comments, and generation is started in the background, while the small updates are written to
 * the database right here.
 */
import { z } from 'zod';
import { getOwnedRoleOrThrow } from '../bots/bots';
import type { RoleRow } from '../bots/bots';
import type { BackendContext } from '../context';
import { addServerOrigin } from '../files/fileUrls';
import { ApiError, notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { HttpMethod, Route, UserRequest } from '../http/route';
import { getOrCreateCommunity, toCommunityInfo, updateCommunitySettings } from './communities';
import {
  newPostAuthorOptions,
  startCommentGeneration,
  startPostGeneration,
} from './contentGeneration';
import {
  getCommentsForApp,
  getPostForApp,
  getPostRowOrThrow,
  getPostsForApp,
  MAX_COMMENTS_PER_POST,
  parseRoleFields,
} from './posts';

/**
 * Turns text such as "16" into a number and refuses zero and negative values. Without a cursor the
 * value stays undefined, and the paging functions then begin at their first page.
 */
const cursorSchema = z.coerce.number().int().positive().optional();
const settingsSchema = z.object({
  autoRefreshBotPosts: z.boolean().optional(),
  autoRefreshNpcPosts: z.boolean().optional(),
});

/** The columns that the routes `/posts/:postId/like` and `/posts/:postId/favorite` change. */
const LIKE_AND_FAVORITE_COLUMNS = { like: 'liked', favorite: 'favorited' } as const;

export function createCommunityRoutes(context: BackendContext): Route[] {
  const { db } = context;

  /**
   * Creates a route for the community of a role. The role must belong to the user, because each
   * user has their own communities.
   */
  const createRoute = (
    method: HttpMethod,
    path: string,
    handle: (request: UserRequest, bot: RoleRow) => unknown,
  ) =>
    createAuthenticatedRoute(method, `/v1/ai-community/:botId${path}`, (request) =>
      handle(request, getOwnedRoleOrThrow(context, request.userId, request.params.botId ?? '')),
    );
  // Searches only in the given role's community, so the id of a post from another community ends
  // in a "not found" error. Handlers that change a post or its comments call this first.
  const findPost = ({ params }: UserRequest, bot: RoleRow) =>
    getPostRowOrThrow(context, bot, params.postId ?? '');

  // Serves both directions: PUT stores 1 and DELETE stores 0. Repeating a request therefore
  // changes nothing more.
  const createMarkRoute = (method: HttpMethod, name: keyof typeof LIKE_AND_FAVORITE_COLUMNS) =>
    createRoute(method, `/posts/:postId/${name}`, (request, bot) => {
      const { id } = findPost(request, bot);
      const value = Number(method === 'PUT');
      // A column name cannot be a bound value in SQL, so it is pasted in. It comes from the fixed
      // map above and not from the request.
      db.prepare(
        `UPDATE community_posts SET ${LIKE_AND_FAVORITE_COLUMNS[name]} = ? WHERE id = ?`,
      ).run(value, id);
      // Reads the post again after the update, so that `likeCount` includes the change, for
      // example 13 instead of 12.
      const post = getPostForApp(context, request.origin, bot, String(id));
      const { likedByMe, likeCount, favoritedByMe } = post;
      return name === 'like' ? { likedByMe, likeCount } : { favoritedByMe };
    });

  return [
    createRoute('GET', '', (_request, bot) =>
      toCommunityInfo(getOrCreateCommunity(context, bot.id)),
    ),
    createRoute('PATCH', '/settings', (request, bot) => {
      const changes = request.body(z.object({ settings: settingsSchema })).settings;
      // Called only to make sure that the community exists before its settings change. The answer
      // is built from a second call, after the update.
      getOrCreateCommunity(context, bot.id);
      updateCommunitySettings(context, bot.id, changes);
      return toCommunityInfo(getOrCreateCommunity(context, bot.id));
    }),
    createRoute('GET', '/character', ({ origin }, bot) => {
      const { nickname, avatar } = parseRoleFields(bot);
      return { nickname, avatar: addServerOrigin(origin, avatar) ?? null };
    }),

    createRoute('GET', '/posts', (request, bot) =>
      getPostsForApp(
        context,
        request.origin,
        bot,
        request.fields(z.object({ cursor: cursorSchema })),
      ),
    ),
    createRoute('GET', '/character/posts', (request, bot) =>
      getPostsForApp(context, request.origin, bot, {
        ...request.fields(z.object({ cursor: cursorSchema })),
        isOwn: true,
      }),
    ),
    createRoute('POST', '/posts/generate', (request, bot) => {
      const { mode } = request.body(
        z.object({ mode: z.enum(newPostAuthorOptions).default('MIXED') }),
      );
      return startPostGeneration(context, request, bot, mode);
    }),
    createRoute('GET', '/posts/:postId', (request, bot) =>
      getPostForApp(context, request.origin, bot, request.params.postId ?? ''),
    ),
    createRoute('PUT', '/posts/:postId/hidden', (request, bot) => {
      // The row stays in the table but no longer appears in any query for posts. Hiding the same
      // post twice fails the second time, because `findPost` does not see hidden posts.
      db.prepare('UPDATE community_posts SET hidden = 1 WHERE id = ?').run(
        findPost(request, bot).id,
      );
    }),
    createMarkRoute('PUT', 'like'),
    createMarkRoute('DELETE', 'like'),
    createMarkRoute('PUT', 'favorite'),
    createMarkRoute('DELETE', 'favorite'),

    createRoute('GET', '/posts/:postId/comments', (request, bot) => {
      // A limit outside 1 to 50 is refused and not adjusted.
      const limit = z.coerce
        .number()
        .int()
        .min(1)
        .max(MAX_COMMENTS_PER_POST)
        .default(MAX_COMMENTS_PER_POST);
      const page = request.fields(z.object({ cursor: cursorSchema, limit }));
      return getCommentsForApp(context, request.origin, bot, findPost(request, bot), page);
    }),
    createRoute('POST', '/posts/:postId/comments/generate', (request, bot) => {
      const post = findPost(request, bot);
      // Checked before the generation starts, and so before anything is charged. Hidden comments
      // do not count: if one of 50 is hidden, a single new comment can be ordered, at a price of
      // 1.
      const isFull = post.comment_count >= MAX_COMMENTS_PER_POST;
      if (isFull) throw new ApiError(400, 'CommunityPostIsFull');
      return startCommentGeneration(context, request, bot, post);
    }),
    createRoute('PUT', '/posts/:postId/comments/:commentId/hidden', (request, bot) => {
      const post = findPost(request, bot);
      // The condition on `post_id` ties the comment to the post that was just checked. Without it,
      // the id of a comment in another user's community would work, too. Hiding a comment again
      // still counts as a change, so a repeated request succeeds.
      const { changes } = db
        .prepare('UPDATE community_comments SET hidden = 1 WHERE id = ? AND post_id = ?')
        .run(request.params.commentId, post.id);
      if (changes === 0) throw notFound('CommunityCommentNotFound');
      // `post` still holds the count from before the update, so the post is read again: 47 becomes
      // 46.
      return { commentCount: findPost(request, bot).comment_count };
    }),
  ];
}
