import type { LocalMessage } from '@/model';
import { messageActionTypeSql, messageGroupSenderIdSql } from '../db/schema';
import { sql, type Sql } from '../db/sql';
import type { SqlExecutor } from './executor';
import {
  NEWEST_FIRST,
  OLDEST_FIRST,
  buildOlderThanCondition,
  buildInCondition,
  selectMessages,
  buildVisibleCondition,
} from './queries';
import type { PageOptions, SearchPage } from './types';

/** Returns all visible transfers of a chat, oldest first. */
export const getVisibleTransferMessages = (
  db: SqlExecutor,
  chatId: string,
): Promise<LocalMessage[]> =>
  selectMessages(
    db,
    sql`WHERE ${buildVisibleCondition(chatId)} AND ${messageActionTypeSql} = 'transfer' ${OLDEST_FIRST}`,
  );

export const getGiftMessages = (
  db: SqlExecutor,
  chatId: string,
  options: PageOptions = {},
): Promise<SearchPage> =>
  readPage(db, sql`${buildVisibleCondition(chatId)} AND ${messageActionTypeSql} = 'gift'`, options);

interface MemberMessagesOptions extends PageOptions {
  isCurrentUser?: boolean;
  /**
   * All ids of the member, because a message may contain the member's id on this device or on the
   * server.
   */
  senderIds?: string[];
}

/** Returns the visible messages of one group member. */
export async function getMemberMessages(
  db: SqlExecutor,
  chatId: string,
  { isCurrentUser, senderIds = [], ...options }: MemberMessagesOptions = {},
): Promise<SearchPage> {
  if (isCurrentUser)
    return readPage(db, sql`${buildVisibleCondition(chatId)} AND role = 'user'`, options);
  const ids = [...new Set(senderIds.filter(Boolean))];
  // Run one query per id, because SQLite can then read the newest messages from the index without
  // sorting.
  const found = await Promise.all(
    ids.map((id) =>
      readNewest(
        db,
        sql`${buildVisibleCondition(chatId)} AND role = 'assistant' AND ${messageGroupSenderIdSql} = ${id}`,
        options,
      ),
    ),
  );
  return toPage(found.flat().sort(compareNewestFirst), options);
}

interface SearchOptions extends PageOptions {
  /** If set, returns all messages of this type, regardless of their text. */
  actionType?: string;
}

/** Returns visible messages that contain the query. Ignores case only for the letters A to Z. */
export async function searchMessages(
  db: SqlExecutor,
  chatId: string,
  query: string,
  { actionType, ...options }: SearchOptions = {},
): Promise<SearchPage> {
  const words = query.trim();
  if (!words) return { messages: [], hasMore: false };
  const matches = actionType
    ? sql`${messageActionTypeSql} = ${actionType}`
    : sql`(${containsText(SEARCHABLE_TEXT, words)} OR ${containsIgnoringBoldMarks(words)})`;
  return readPage(
    db,
    sql`${buildVisibleCondition(chatId)} AND role IN ('user', 'assistant') AND ${matches}`,
    options,
  );
}

const SEARCHABLE_FIELDS = [
  'content',
  'message',
  'note',
  'name',
  'completion',
  'status_content',
  'description',
];

/**
 * SQL for the part of a message that searches compare with the query. A message such as "42" or
 * "[1]" is valid JSON, but still plain text.
 */
const SEARCHABLE_TEXT: Sql = {
  text: `CASE WHEN json_valid(content) AND json_type(content, '$.type') = 'text' THEN ${SEARCHABLE_FIELDS.map(
    (field) => `COALESCE(json_extract(content, '$.${field}'), '')`,
  ).join(` || ' ' || `)} ELSE content END`,
  params: [],
};

const containsText = (text: Sql, words: string): Sql =>
  sql`instr(lower(${text}), lower(${words})) > 0`;

/**
 * Returns an SQL condition that matches the words even if some of them are bold, by removing the
 * marks "**". Its first part skips this slow step for messages without bold text.
 */
const containsIgnoringBoldMarks = (words: string): Sql =>
  sql`instr(content, '**') > 0 AND ${containsText(sql`replace(${SEARCHABLE_TEXT}, '**', '')`, words)}`;

/**
 * Returns messages that quote one of the given messages but do not show the quoted text, because
 * the quoted message was missing on this device.
 */
export async function getBrokenQuoteMessages(
  db: SqlExecutor,
  chatId: string,
  messageIds: string[],
): Promise<LocalMessage[]> {
  if (messageIds.length === 0) return [];
  const content = sql`CASE WHEN json_valid(content) THEN content ELSE '{}' END`;
  // Search the text first, because parsing the JSON of every message would be slow.
  return selectMessages(
    db,
    sql`WHERE chat_id = ${chatId}
    AND instr(content, 'contentUnavailable') > 0
    AND json_extract(${content}, '$.quotedMessage.contentUnavailable') = 1
    AND json_extract(${content}, '$.quotedMessage.id') ${buildInCondition(messageIds)}`,
  );
}

const getPageLimit = ({ limit = 30 }: PageOptions): number => Math.min(100, Math.max(1, limit));

/** Reads one message more than the page shows, to find out whether there is another page. */
const readNewest = (
  db: SqlExecutor,
  condition: Sql,
  options: PageOptions,
): Promise<LocalMessage[]> =>
  selectMessages(
    db,
    sql`WHERE ${condition} ${buildOlderThanCondition(options.cursor)} ${NEWEST_FIRST} LIMIT ${getPageLimit(options) + 1}`,
  );

const readPage = async (
  db: SqlExecutor,
  condition: Sql,
  options: PageOptions,
): Promise<SearchPage> => toPage(await readNewest(db, condition, options), options);

function toPage(found: LocalMessage[], options: PageOptions): SearchPage {
  const messages = found.slice(0, getPageLimit(options));
  const last = messages.at(-1);
  if (!last || found.length === messages.length) return { messages, hasMore: false };
  return { messages, hasMore: true, nextCursor: { createdAt: last.createdAt, id: last.id } };
}

const compareNewestFirst = (a: LocalMessage, b: LocalMessage): number =>
  b.createdAt - a.createdAt || (a.id < b.id ? 1 : -1);
