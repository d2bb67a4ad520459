/*
 * Serves creator profiles and the role lists of creators. A profile is stored as JSON in the
 * `creator` column of the user's row; updates merge into it, and `readCreator` turns it into the
 * response, filling gaps from the ordinary profile. The server's origin is stripped from avatars
 * before they are stored and added again for each response. With `testing`, two more routes can
 * change the status of a creator or role.
 */
import { z } from 'zod';
import { listPublishedRoles } from '../bots/botLists';
import type { BackendContext } from '../context';
import { addServerOrigin, isOnThisServer, stripServerOrigin } from '../files/fileUrls';
import { notFound } from '../http/errors';
import { pagingParametersSchema } from '../http/paging';
import { createAuthenticatedRoute, createPublicRoute } from '../http/route';
import type { Route } from '../http/route';

/**
 * Every field is optional, so an update can send just what changed. Zod drops unknown keys, so
 * `status` can't be set through the update route.
 */
const creatorSchema = z
  .object({ name: z.string().max(100), avatar: z.string().max(1000), bio: z.string().max(1000) })
  .partial();

const uidSchema = z.object({ uid: z.string() });

const moderationStatusSchema = z
  .object({
    reviewStatus: z.string(),
    viewerStatus: z.string(),
    isPublic: z.boolean(),
    canEdit: z.boolean(),
  })
  .partial();

/**
 * Creates routes that let tests in another process change the status of creators and roles.
 * Requests from other machines get a 404.
 */
function createTestOnlyRoutes({ db }: BackendContext): Route[] {
  const createLocalRoute = <T>(path: string, shape: z.ZodType<T>, change: (body: T) => void) =>
    createPublicRoute('POST', path, ({ isLocal, body }) => {
      // Checked before the body is parsed, so a request from another machine gets the same 404
      // whether or not its body is valid.
      if (!isLocal) throw notFound();
      change(body(shape));
    });
  // `json_patch` changes only the fields that were sent: {"isPublic":false} leaves a stored
  // `reviewStatus` as it is. An unknown email or role id matches no row and raises no error.
  return [
    createLocalRoute(
      '/testing/creator-status',
      z.object({ email: z.string(), status: z.string() }),
      ({ email, status }) =>
        db
          .prepare(`UPDATE users SET creator = json_set(creator, '$.status', ?) WHERE email = ?`)
          .run(status, email),
    ),
    createLocalRoute(
      '/testing/role-standing',
      moderationStatusSchema.extend({ botId: z.string() }),
      ({ botId, ...standing }) =>
        db
          .prepare('UPDATE bots SET standing = json_patch(standing, ?) WHERE id = ?')
          .run(JSON.stringify(standing), botId),
    ),
  ];
}

/**
 * Routes for creators: users who publish roles. On this server, every user is an active creator,
 * unless a test changes that status.
 */
export const createCreatorRoutes = (context: BackendContext): Route[] => {
  const { db } = context;

  // Prefers the creator's own values, then the ordinary profile, then empty text. `??` skips only
  // null and missing values, so a name saved as empty text stays empty. Throws if no user has this
  // id.
  function readCreator(origin: string, uid: string) {
    const user = db
      .prepare(
        `SELECT creator, profile ->> 'nickname' AS nickname, profile ->> 'avatar' AS avatar
         FROM users WHERE id = ?`,
      )
      .get(uid) as { creator: string; nickname: string | null; avatar: string | null } | undefined;
    if (!user) throw notFound('CreatorNotFound');
    const { status, name, avatar, bio } = JSON.parse(user.creator) as z.infer<
      typeof creatorSchema
    > & { status?: string };
    return {
      status: status ?? 'ACTIVE',
      creatorInfo: {
        uid,
        name: name ?? user.nickname ?? '',
        avatar: addServerOrigin(origin, avatar ?? user.avatar ?? ''),
        bio: bio ?? '',
      },
    };
  }

  return [
    createAuthenticatedRoute('GET', '/v1/creator/me', ({ origin, userId }) =>
      readCreator(origin, userId),
    ),
    createAuthenticatedRoute('POST', '/v1/creator/me/update', ({ body, origin, userId }) => {
      const changes = body(creatorSchema);
      // Without the origin in the database, `readCreator` can add the origin of whichever request
      // reads the avatar later.
      if (changes.avatar) changes.avatar = stripServerOrigin(origin, changes.avatar);
      // Merges instead of replacing: {"name":"A","bio":"B"} patched with {"bio":"C"} keeps the
      // name. The stored `status` survives in the same way.
      db.prepare('UPDATE users SET creator = json_patch(creator, ?) WHERE id = ?').run(
        JSON.stringify(changes),
        userId,
      );
    }),
    createAuthenticatedRoute('GET', '/v1/creator/profile', ({ fields, origin }) => {
      const { creatorInfo } = readCreator(origin, fields(uidSchema).uid);
      // Leave out avatars on other servers. Loading such an image would reveal the viewer's IP
      // address to the other server.
      const isOwnFile = isOnThisServer(stripServerOrigin(origin, creatorInfo.avatar));
      return isOwnFile ? creatorInfo : { ...creatorInfo, avatar: '' };
    }),
    createAuthenticatedRoute('GET', '/v1/creator/me/bots', (request) =>
      listPublishedRoles(context, request, {
        ...request.fields(pagingParametersSchema),
        creatorUid: request.userId,
      }),
    ),
    createAuthenticatedRoute('GET', '/v1/creator/bots', (request) => {
      // Separates `uid` from the paging fields, because `listPublishedRoles` takes it as
      // `creatorUid`.
      const { uid, ...page } = request.fields(pagingParametersSchema.extend(uidSchema.shape));
      return listPublishedRoles(context, request, { ...page, creatorUid: uid });
    }),
    ...(context.testing ? createTestOnlyRoutes(context) : []),
  ];
};
