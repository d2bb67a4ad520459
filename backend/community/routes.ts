import { z } from 'zod';
import { requireOwnBot } from '../bots/bots';
import type { BotRow } from '../bots/bots';
import type { Context } from '../context';
import { publicAddress } from '../files/addresses';
import { ApiError, notFound } from '../http/errors';
import { userRoute } from '../http/route';
import type { Method, Route, UserRequest } from '../http/route';
import { changeSettings, readCommunity, toCommunityInfo } from './communities';
import { orderComments, orderPosts, postModes } from './orders';
import { commentLimit, readComments, readPost, readPosts, requirePost, roleOf } from './posts';

const cursor = z.coerce.number().int().positive().optional();
const settings = z.object({
  autoRefreshBotPosts: z.boolean().optional(),
  autoRefreshNpcPosts: z.boolean().optional(),
});

/** Marks that the user can set on a post: the last part of the path, and the column. */
const marks = { like: 'liked', favorite: 'favorited' } as const;

export function communityRoutes(context: Context): Route[] {
  const { db } = context;

  /**
   * Declares a route below a role's community. The role must belong to the user, because each user
   * has their own communities.
   */
  const route = (
    method: Method,
    path: string,
    handle: (request: UserRequest, bot: BotRow) => unknown,
  ) =>
    userRoute(method, `/v1/ai-community/:botId${path}`, (request) =>
      handle(request, requireOwnBot(context, request.userId, request.params.botId ?? '')),
    );
  const postOf = ({ params }: UserRequest, bot: BotRow) =>
    requirePost(context, bot, params.postId ?? '');

  const mark = (method: Method, name: keyof typeof marks) =>
    route(method, `/posts/:postId/${name}`, (request, bot) => {
      const { id } = postOf(request, bot);
      const value = Number(method === 'PUT');
      db.prepare(`UPDATE community_posts SET ${marks[name]} = ? WHERE id = ?`).run(value, id);
      const post = readPost(context, request.origin, bot, String(id));
      const { likedByMe, likeCount, favoritedByMe } = post;
      return name === 'like' ? { likedByMe, likeCount } : { favoritedByMe };
    });

  return [
    route('GET', '', (_request, bot) => toCommunityInfo(readCommunity(context, bot.id))),
    route('PATCH', '/settings', (request, bot) => {
      const changes = request.body(z.object({ settings })).settings;
      readCommunity(context, bot.id);
      changeSettings(context, bot.id, changes);
      return toCommunityInfo(readCommunity(context, bot.id));
    }),
    route('GET', '/character', ({ origin }, bot) => {
      const { nickname, avatar } = roleOf(bot);
      return { nickname, avatar: publicAddress(origin, avatar) ?? null };
    }),

    route('GET', '/posts', (request, bot) =>
      readPosts(context, request.origin, bot, request.fields(z.object({ cursor }))),
    ),
    route('GET', '/character/posts', (request, bot) =>
      readPosts(context, request.origin, bot, {
        ...request.fields(z.object({ cursor })),
        isOwn: true,
      }),
    ),
    route('POST', '/posts/generate', (request, bot) => {
      const { mode } = request.body(z.object({ mode: z.enum(postModes).default('MIXED') }));
      return orderPosts(context, request, bot, mode);
    }),
    route('GET', '/posts/:postId', (request, bot) =>
      readPost(context, request.origin, bot, request.params.postId ?? ''),
    ),
    route('PUT', '/posts/:postId/hidden', (request, bot) => {
      db.prepare('UPDATE community_posts SET hidden = 1 WHERE id = ?').run(postOf(request, bot).id);
    }),
    mark('PUT', 'like'),
    mark('DELETE', 'like'),
    mark('PUT', 'favorite'),
    mark('DELETE', 'favorite'),

    route('GET', '/posts/:postId/comments', (request, bot) => {
      const limit = z.coerce.number().int().min(1).max(commentLimit).default(commentLimit);
      const page = request.fields(z.object({ cursor, limit }));
      return readComments(context, request.origin, bot, postOf(request, bot), page);
    }),
    route('POST', '/posts/:postId/comments/generate', (request, bot) => {
      const post = postOf(request, bot);
      const isFull = post.comment_count >= commentLimit;
      if (isFull) throw new ApiError(400, 'CommunityPostIsFull');
      return orderComments(context, request, bot, post);
    }),
    route('PUT', '/posts/:postId/comments/:commentId/hidden', (request, bot) => {
      const post = postOf(request, bot);
      const { changes } = db
        .prepare('UPDATE community_comments SET hidden = 1 WHERE id = ? AND post_id = ?')
        .run(request.params.commentId, post.id);
      if (changes === 0) throw notFound('CommunityCommentNotFound');
      return { commentCount: postOf(request, bot).comment_count };
    }),
  ];
}
