import { z } from 'zod';
import { listPublicBots } from '../bots/lists';
import type { Context } from '../context';
import { publicAddress, storedAddress } from '../files/addresses';
import { notFound } from '../http/errors';
import { pageShape } from '../http/paging';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';

const creatorShape = z
  .object({ name: z.string().max(100), avatar: z.string().max(1000), bio: z.string().max(1000) })
  .partial();

const uidShape = z.object({ uid: z.string() });

/** Everybody may publish roles here, so every account is a creator's. */
export const creatorRoutes = (context: Context): Route[] => {
  const { db } = context;

  function readCreator(origin: string, uid: string) {
    const user = db
      .prepare(
        `SELECT creator, profile ->> 'nickname' AS nickname, profile ->> 'avatar' AS avatar
         FROM users WHERE id = ?`,
      )
      .get(uid) as { creator: string; nickname: string | null; avatar: string | null } | undefined;
    if (!user) throw notFound('CreatorNotFound');
    const { name, avatar, bio } = JSON.parse(user.creator) as z.infer<typeof creatorShape>;
    return {
      uid,
      name: name ?? user.nickname ?? '',
      avatar: publicAddress(origin, avatar ?? user.avatar ?? ''),
      bio: bio ?? '',
    };
  }

  return [
    userRoute('GET', '/v1/creator/me', ({ origin, userId }) => ({
      status: 'ACTIVE',
      creatorInfo: readCreator(origin, userId),
    })),
    userRoute('POST', '/v1/creator/me/update', ({ body, origin, userId }) => {
      const changes = body(creatorShape);
      if (changes.avatar) changes.avatar = storedAddress(origin, changes.avatar);
      db.prepare('UPDATE users SET creator = json_patch(creator, ?) WHERE id = ?').run(
        JSON.stringify(changes),
        userId,
      );
    }),
    userRoute('GET', '/v1/creator/profile', ({ fields, origin }) =>
      readCreator(origin, fields(uidShape).uid),
    ),
    userRoute('GET', '/v1/creator/me/bots', (request) =>
      listPublicBots(context, request, {
        ...request.fields(pageShape),
        creatorUid: request.userId,
      }),
    ),
    userRoute('GET', '/v1/creator/bots', (request) => {
      const { uid, ...page } = request.fields(pageShape.extend(uidShape.shape));
      return listPublicBots(context, request, { ...page, creatorUid: uid });
    }),
  ];
};
