/*
 * Creates, changes and dismisses groups and manages their members. A group is a row in
 * `conversations` with the type GROUP, plus one row in `group_members` for each role. Routes first
 * resolve the `cid` to a group of the requesting user and then write; dismissing uses a more
 * lenient lookup than the others so that it can be repeated. Roles enter a group only through
 * `addMembers`, which callers wrap in a transaction because it throws at the first role that the
 * user does not own.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { getOwnedRoleOrThrow } from '../bots/bots';
import type { BackendContext } from '../context';
import { stripServerOrigin } from '../files/fileUrls';
import { badRequest, notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import { getConversationOrThrow, getWritableConversationOrThrow } from './conversations';
import type { ConversationRow } from './conversations';

const chatIdSchema = z.object({ cid: z.string() });
/**
 * Trimming happens before the length checks, so a name of spaces is rejected and " Friends " is
 * stored as "Friends".
 */
const nameSchema = z.string().trim().min(1).max(100);
const avatarSchema = z.string().max(1000);
/**
 * The bounds apply to one request, not to the group, which can grow beyond 100 members through
 * repeated additions.
 */
const membersSchema = z
  .array(z.object({ memberId: z.string(), memberType: z.literal('BOT') }))
  .min(1)
  .max(100);
/**
 * Query parameters arrive as text, hence the coercion: "50" becomes 50. A missing limit becomes
 * 100.
 */
const memberListQuerySchema = chatIdSchema.extend({
  limit: z.coerce.number().int().min(1).max(200).default(100),
  status: z.enum(['ACTIVE', 'INACTIVE']).optional(),
});

type NewMembers = z.infer<typeof membersSchema>;

/**
 * A conversation of another type gets a not-found error, so these routes cannot rename or dismiss
 * a chat with a single role.
 */
function requireGroup(chat: ConversationRow): ConversationRow {
  if (chat.type !== 'GROUP') throw notFound('GroupNotFound');
  return chat;
}

/** Routes for groups: conversations of a user with several of their roles. */
export const createGroupRoutes = (context: BackendContext): Route[] => {
  const { db } = context;
  // Resolves an id for routes that need a group that is still in use. Its result is the id to use
  // in SQL statements that filter by `cid` alone.
  const findGroupId = ({ userId }: UserRequest, cid: string) =>
    requireGroup(getWritableConversationOrThrow(context, userId, cid)).cid;

  return [
    createAuthenticatedRoute('POST', '/v1/chat/conversations/create/group', (request) => {
      const group = request.body(
        z.object({ name: nameSchema, avatar: avatarSchema.nullish(), members: membersSchema }),
      );
      const cid = randomUUID();
      // The conversation row is written before the roles are checked. If `addMembers` throws, the
      // transaction removes that row again, so no group without members remains. `db.transaction`
      // only returns a function, which the final parentheses call.
      db.transaction(() => {
        db.prepare(
          `INSERT INTO conversations (cid, user_id, type, name, avatar, created_at, updated_at)
           VALUES (:cid, :userId, 'GROUP', :name, :avatar, :now, :now)`,
        ).run({
          cid,
          userId: request.userId,
          name: group.name,
          avatar: group.avatar ? stripServerOrigin(request.origin, group.avatar) : null,
          now: context.now(),
        });
        addMembers(context, request.userId, cid, group.members);
      })();
      return { cid };
    }),
    createAuthenticatedRoute('POST', '/v1/chat/conversations/manage/dismiss', (request) => {
      // Succeed even if the group is already dismissed, because the app repeats requests whose
      // response was lost.
      const chat = getConversationOrThrow(context, request.userId, request.body(chatIdSchema).cid);
      const { cid } = requireGroup(chat);
      // Only a flag is set; the row and its messages stay in the database. That is why the lookup
      // above can still find the group when the request is repeated.
      db.prepare('UPDATE conversations SET dismissed = 1 WHERE cid = ?').run(cid);
      context.model.deleteHistory?.(cid);
    }),
    createAuthenticatedRoute('PUT', '/v1/chat/conversations/manage/info', (request) => {
      const info = request.body(
        chatIdSchema.extend({ name: nameSchema.optional(), avatar: avatarSchema.optional() }),
      );
      // The check compares with undefined because an empty avatar is a valid value that counts as
      // a change, while a request without both fields has nothing to store.
      if (info.name === undefined && info.avatar === undefined) throw badRequest('NothingToChange');
      // A field that was not sent is bound as null, and `coalesce` then keeps the stored value.
      // With only the name "Night owls" given, the avatar stays as it was and `updated_at` still
      // moves forward.
      db.prepare(
        `UPDATE conversations SET name = coalesce(:name, name), avatar = coalesce(:avatar, avatar),
           updated_at = :now
         WHERE cid = :cid`,
      ).run({
        cid: findGroupId(request, info.cid),
        name: info.name ?? null,
        avatar: info.avatar === undefined ? null : stripServerOrigin(request.origin, info.avatar),
        now: context.now(),
      });
    }),
    createAuthenticatedRoute('GET', '/v1/chat/conversations/members/members', (request) => {
      const { cid, limit, status } = request.fields(memberListQuerySchema);
      // The limit counts members after the status filter. With ACTIVE and a limit of 2, an
      // inactive member in second place is skipped and the third takes its slot.
      return { members: listMembers(context, findGroupId(request, cid), limit, status) };
    }),
    createAuthenticatedRoute('POST', '/v1/chat/conversations/members/members', (request) => {
      const addedMembers = request.body(chatIdSchema.extend({ members: membersSchema }));
      const cid = findGroupId(request, addedMembers.cid);
      // If the second of three roles is not the user's, the first insertion is undone as well and
      // `updated_at` keeps its value.
      db.transaction(() => {
        addMembers(context, request.userId, cid, addedMembers.members);
        db.prepare('UPDATE conversations SET updated_at = ? WHERE cid = ?').run(context.now(), cid);
      })();
    }),
  ];
};

/**
 * Adds roles to a group. They must belong to the user. Roles that are already members keep their
 * position.
 */
function addMembers(
  context: BackendContext,
  userId: string,
  cid: string,
  addedMembers: NewMembers,
): void {
  const insert = context.db.prepare(
    'INSERT OR IGNORE INTO group_members (cid, bot_id) VALUES (?, ?)',
  );
  // Rows are inserted in the order of the request, and their growing ids later define the order of
  // the list. `OR IGNORE` leaves the row of an existing member alone, and with it the member's
  // position.
  for (const { memberId } of addedMembers)
    insert.run(cid, getOwnedRoleOrThrow(context, userId, memberId).id);
}

/** Lists members in the order in which they joined. Deleted roles have the status `INACTIVE`. */
const listMembers = ({ db }: BackendContext, cid: string, limit: number, status?: string) =>
  db
    .prepare(
      `SELECT * FROM (
         SELECT m.id, b.id AS memberId, 'BOT' AS memberType, b.record ->> 'nickname' AS nickname,
           iif(b.deleted, 'INACTIVE', 'ACTIVE') AS status
         FROM group_members m JOIN bots b ON b.id = m.bot_id WHERE m.cid = :cid)
       WHERE :status IS NULL OR status = :status ORDER BY id LIMIT :limit`,
    )
    .all({ cid, limit, status: status ?? null })
    .map((row) => {
      // The outer query needs `id` for sorting, but it is internal, so it is dropped before the
      // reply.
      const { id: _place, ...member } = row as { id: number };
      return member;
    });
