import type { BotPage } from '@/roles/contacts';
import type { Context } from '../context';
import { toPage } from '../http/paging';
import type { Page } from '../http/paging';
import type { UserRequest } from '../http/route';
import { toBotRecord } from './bots';
import type { BotRow } from './bots';

interface Wanted {
  limit: number;
  loadMoreKey?: string;
  languageCode?: string;
  creatorUid?: string;
}

export const toBotPage = (request: UserRequest, { items, ...page }: Page<BotRow>): BotPage => ({
  bots: items.map((bot) => toBotRecord(request.origin, bot, request.userId)),
  ...page,
});

/** The roles that creators have published, the ones most chatted with first. */
export function listPublicBots({ db }: Context, request: UserRequest, wanted: Wanted) {
  const start = Number(wanted.loadMoreKey) || 0;
  const rows = db
    .prepare(
      `SELECT * FROM bots
       WHERE is_public = 1 AND deleted = 0
         AND (:language IS NULL OR record ->> 'languageCode' = :language)
         AND (:creator IS NULL OR owner_id = :creator)
       ORDER BY chat_rounds DESC, created_at DESC, rowid DESC LIMIT :limit OFFSET :start`,
    )
    .all({
      language: wanted.languageCode ?? null,
      creator: wanted.creatorUid ?? null,
      limit: wanted.limit + 1,
      start,
    }) as BotRow[];
  return toBotPage(
    request,
    toPage(rows, wanted.limit, () => String(start + wanted.limit)),
  );
}
