import type { LocalMessage } from '@/model';
import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import { joinSqlConditionsWithAnd, NEWEST_FIRST, selectMessages } from './queries';
import type { MessagePageOptions, SearchPage } from './types';

const getPageLimit = ({ limit = 30 }: MessagePageOptions): number =>
  Math.min(100, Math.max(1, limit));

/** Reads one message more than the page shows, to find out whether there is another page. */
export function readNewestMatchingMessages(
  db: DatabaseOrTransaction,
  condition: SqlWithParams,
  options: MessagePageOptions,
): Promise<LocalMessage[]> {
  const { cursor } = options;
  const bounds = cursor ? [sql`(created_at, id) < (${cursor.createdAt}, ${cursor.id})`] : [];
  const limit = getPageLimit(options) + 1;
  return selectMessages(
    db,
    sql`WHERE ${joinSqlConditionsWithAnd(condition, ...bounds)} ${NEWEST_FIRST} LIMIT ${limit}`,
  );
}

/** Reads a page of the messages that match a condition, newest first. */
export const readSearchPage = async (
  db: DatabaseOrTransaction,
  condition: SqlWithParams,
  options: MessagePageOptions,
): Promise<SearchPage> =>
  buildSearchPage(await readNewestMatchingMessages(db, condition, options), options);

/**
 * Cuts the found messages to the length of one page. If messages are left over, `hasMore` is true.
 */
export function buildSearchPage(found: LocalMessage[], options: MessagePageOptions): SearchPage {
  const messages = found.slice(0, getPageLimit(options));
  const last = messages.at(-1);
  if (!last || found.length === messages.length) return { messages, hasMore: false };
  return { messages, hasMore: true, nextCursor: { createdAt: last.createdAt, id: last.id } };
}

export const compareNewestFirst = (a: LocalMessage, b: LocalMessage): number =>
  b.createdAt - a.createdAt || (a.id < b.id ? 1 : -1);
