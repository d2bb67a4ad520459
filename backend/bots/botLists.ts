import type { RolesPageResponse } from '@/roles/contacts';
import type { BackendContext } from '../context';
import { createPagingCursor, parsePagingCursor, toPage } from '../http/paging';
import type { Page } from '../http/paging';
import type { UserRequest } from '../http/route';
import { formatRoleForApp, ROLE_TEMPLATES_OWNER_USER_ID } from './bots';
import type { RoleRow } from './bots';

interface RoleQuery {
  limit: number;
  loadMoreKey?: string;
  languageCode?: string;
  /** Whether to return only popular roles. */
  isPopular?: boolean;
  creatorUid?: string;
}

export const formatRoleListPageForApp = (
  request: UserRequest,
  { items, ...page }: Page<RoleRow>,
): RolesPageResponse => ({
  bots: items.map((bot) => formatRoleForApp(request.origin, bot, request.userId)),
  ...page,
});

/**
 * SQL condition that hides roles if moderation has made them private or has not approved them. The
 * list of the viewer's own roles still contains these roles.
 */
const IS_VISIBLE_ROLE_SQL = `
  (owner_id = :viewer AND :creator = :viewer)
  OR (COALESCE(standing ->> 'isPublic', 1)
    AND COALESCE(standing ->> 'reviewStatus', '') NOT LIKE 'INITIAL_REVIEW_%')`;

const IS_POPULAR_SQL = `record ->> 'isPopular' OR chat_rounds >= 10`;

/**
 * Lists published roles, most used roles first. In the creator's own list, the newest roles come
 * first.
 */
export function listPublishedRoles({ db }: BackendContext, request: UserRequest, query: RoleQuery) {
  const sortColumn = query.creatorUid === request.userId ? 'created_at' : 'chat_rounds';
  const rows = db
    .prepare(
      `SELECT rowid, * FROM bots
       WHERE is_public = 1 AND deleted = 0 AND owner_id <> :templates
         AND (:language IS NULL OR record ->> 'languageCode' = :language)
         AND (:creator IS NULL OR owner_id = :creator)
         AND (${IS_VISIBLE_ROLE_SQL})
         AND (NOT :popular OR ${IS_POPULAR_SQL})
         -- Positions begin at 1, because 0 would stand for a missing position.
         AND (${sortColumn} + 1, rowid) < (:time, :id)
       ORDER BY ${sortColumn} DESC, rowid DESC LIMIT :limit`,
    )
    .all({
      ...parsePagingCursor(query.loadMoreKey),
      viewer: request.userId,
      templates: ROLE_TEMPLATES_OWNER_USER_ID,
      language: query.languageCode ?? null,
      creator: query.creatorUid ?? null,
      popular: Number(!!query.isPopular),
      limit: query.limit + 1,
    }) as (RoleRow & { rowid: number })[];
  const getPageKey = (last: (typeof rows)[number]) =>
    createPagingCursor(last[sortColumn] + 1, last.rowid);
  return formatRoleListPageForApp(request, toPage(rows, query.limit, getPageKey));
}
