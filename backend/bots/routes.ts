/*
 * Defines the endpoints with which a signed-in user creates, reads, changes, deletes, lists and
 * pins roles. A handler checks the body against a zod schema, hands the work to the functions of
 * ./bots and ./botLists, and shapes the reply. Changes to an existing role first pass
 * getOwnedRoleOrThrow, while reading one also admits the public roles of others.
 */
import { z } from 'zod';
import type { BackendContext } from '../context';
import {
  createPagingCursor,
  pagingParametersSchema,
  parsePagingCursor,
  toPage,
} from '../http/paging';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import { newRoleSchema, roleFieldsSchema } from './botRecord';
import {
  createRole,
  createRoleNotFoundError,
  deleteRole,
  findRole,
  formatRoleForApp,
  getOwnedRoleOrThrow,
  stripServerOriginFromImageUrls,
  updateRole,
} from './bots';
import type { RoleRow } from './bots';
import { formatRoleListPageForApp, listPublishedRoles } from './botLists';

const ownRolesRequestSchema = pagingParametersSchema.extend({
  withDeleted: z.boolean().default(false),
});
const publishedRolesRequestSchema = pagingParametersSchema.extend({
  languageCode: z.string().optional(),
  categoryCodes: z.array(z.string()).optional(),
});

export const createRoleRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('POST', '/v1/bot', (request) => {
    const { clientBotId, templateId, ...fields } = request.body(newRoleSchema);
    const bot = createRole(context, request.userId, {
      clientBotId,
      templateId,
      fields: stripServerOriginFromImageUrls(request.origin, fields),
    });
    return formatRoleForApp(request.origin, bot, request.userId);
  }),
  createAuthenticatedRoute('GET', '/v1/bot/:id', ({ params, origin, userId }) => {
    const bot = findRole(context, params.id ?? '');
    // A missing role, a deleted one and somebody else's private one end in the same error, so the
    // reply does not reveal which it was. Owners get it for their deleted roles too.
    const isVisible = bot && !bot.deleted && (bot.owner_id === userId || bot.is_public);
    if (!isVisible) throw createRoleNotFoundError();
    return formatRoleForApp(origin, bot, userId);
  }),
  createAuthenticatedRoute('PUT', '/v1/bot/:id', (request) => {
    const bot = getOwnedRoleOrThrow(context, request.userId, request.params.id ?? '');
    const fields = stripServerOriginFromImageUrls(request.origin, request.body(roleFieldsSchema));
    return formatRoleForApp(request.origin, updateRole(context, bot, fields), request.userId);
  }),
  createAuthenticatedRoute('DELETE', '/v1/bot/:id', ({ params, userId }) => {
    const bot = getOwnedRoleOrThrow(context, userId, params.id ?? '');
    deleteRole(context, bot);
    return { success: true };
  }),

  createAuthenticatedRoute('POST', '/v1/bot/paginate', (request) => {
    const { limit, loadMoreKey, withDeleted } = request.body(ownRolesRequestSchema);
    // The bound for deleted is 0 or 1, so deleted rows match only when withDeleted is true. The
    // rowid breaks ties between equal creation times. One row beyond the limit is read, 21 for a
    // limit of 20, to show whether more follow.
    const rows = context.db
      .prepare(
        `SELECT rowid, * FROM bots
         WHERE owner_id = :owner AND deleted <= :deleted AND (created_at, rowid) < (:time, :id)
         ORDER BY created_at DESC, rowid DESC LIMIT :limit`,
      )
      .all({
        ...parsePagingCursor(loadMoreKey),
        owner: request.userId,
        deleted: Number(withDeleted),
        limit: limit + 1,
      }) as (RoleRow & { rowid: number })[];
    // The cursor has to hold the same pair that the query compares and sorts by, or pages would
    // skip or repeat roles.
    const page = toPage(rows, limit, (last) => createPagingCursor(last.created_at, last.rowid));
    return formatRoleListPageForApp(request, page);
  }),
  createAuthenticatedRoute('POST', '/v1/bot/creator/paginate', (request) => {
    const { categoryCodes, ...query } = request.body(publishedRolesRequestSchema);
    // Of the category codes only POPULAR has an effect. Without a list the flag is undefined, not
    // false.
    const isPopular = categoryCodes?.includes('POPULAR');
    return listPublishedRoles(context, request, { ...query, isPopular });
  }),

  createAuthenticatedRoute('POST', '/v1/bot/pin', (request) =>
    setChatPinnedAt(context, request, context.now()),
  ),
  createAuthenticatedRoute('POST', '/v1/bot/unpin', (request) =>
    setChatPinnedAt(context, request, null),
  ),
];

/**
 * Pinning again overwrites the earlier time, and null unpins.
 */
function setChatPinnedAt(context: BackendContext, request: UserRequest, pinnedAt: number | null) {
  const { botId } = request.body(z.object({ botId: z.string() }));
  const bot = getOwnedRoleOrThrow(context, request.userId, botId);
  context.db.prepare('UPDATE bots SET pinned_at = ? WHERE id = ?').run(pinnedAt, bot.id);
  return { success: true };
}
