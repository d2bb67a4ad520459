import type { LocalMessage } from '@/model';
import { messageActionTypeSql, messageGroupSenderIdSql } from '../db/schema';
import { sql, type SqlWithParams } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import {
  addConditions,
  buildInCondition,
  buildVisibleMessagesCondition,
  NEWEST_FIRST,
  OLDEST_FIRST,
  selectMessages,
} from './queries';
import { buildTextSearchCondition } from './textCondition';
import type { MessagePageOptions, SearchPage } from './types';

const DEFAULT_PAGE_SIZE = 30;
const MAX_PAGE_SIZE = 100;

/**
 * Reads a page of the messages that match any of the conditions, newest first. The conditions must
 * be mutually exclusive: a message that matches two conditions would be returned twice.
 */
async function readSearchPage(
  db: DatabaseOrTransaction,
  conditions: SqlWithParams[],
  { limit = DEFAULT_PAGE_SIZE, cursor }: MessagePageOptions,
): Promise<SearchPage> {
  const pageSize = Math.min(MAX_PAGE_SIZE, Math.max(1, limit));
  const bounds = cursor ? [sql`(created_at, id) < (${cursor.createdAt}, ${cursor.id})`] : [];
  // Run one query per condition, because SQLite can then read the newest messages from an index
  // without sorting. Read one message more than the page shows, to find out whether there is
  // another page.
  const results = await Promise.all(
    conditions.map((condition) => {
      const where = addConditions(condition, bounds);
      return selectMessages(db, sql`WHERE ${where} ${NEWEST_FIRST} LIMIT ${pageSize + 1}`);
    }),
  );
  const found = results.flat().sort(compareNewestFirst);
  const messages = found.slice(0, pageSize);
  const last = messages.at(-1);
  if (!last || found.length === messages.length) return { messages, hasMore: false };
  return { messages, hasMore: true, nextCursor: { createdAt: last.createdAt, id: last.id } };
}

const compareNewestFirst = (a: LocalMessage, b: LocalMessage): number =>
  b.createdAt - a.createdAt || (a.id < b.id ? 1 : -1);

/** Returns all money transfers since the chat was last cleared, oldest first. */
export const getVisibleTransferMessages = (
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<LocalMessage[]> =>
  selectMessages(
    db,
    sql`WHERE ${buildVisibleMessagesCondition(chatId)} AND ${messageActionTypeSql} = 'transfer' ${OLDEST_FIRST}`,
  );

/** Returns a page of the gift messages since the chat was last cleared, newest first. */
export const getGiftMessages = (
  db: DatabaseOrTransaction,
  chatId: string,
  options: MessagePageOptions = {},
): Promise<SearchPage> =>
  readSearchPage(
    db,
    [sql`${buildVisibleMessagesCondition(chatId)} AND ${messageActionTypeSql} = 'gift'`],
    options,
  );

type GroupMember =
  | { isCurrentUser: true }
  /** The role's ids on this device and on the server. A message may contain either id. */
  | { isCurrentUser?: false; senderIds: string[] };

/** Returns a page of the visible messages that a group member or the user has sent. */
export function getMemberMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  options: GroupMember & MessagePageOptions,
): Promise<SearchPage> {
  const isVisible = buildVisibleMessagesCondition(chatId);
  if (options.isCurrentUser) {
    return readSearchPage(db, [sql`${isVisible} AND role = 'user'`], options);
  }
  const ids = new Set(options.senderIds.filter(Boolean));
  const conditions = [...ids].map(
    (id) => sql`${isVisible} AND role = 'assistant' AND ${messageGroupSenderIdSql} = ${id}`,
  );
  return readSearchPage(db, conditions, options);
}

interface SearchOptions extends MessagePageOptions {
  /**
   * If set, the search returns all messages of this type, such as "sticker", and does not search
   * their text for the query.
   */
  actionType?: string;
}

/**
 * Returns a page of the visible messages that contain the query, or none if the query is empty.
 * Ignores case only for the letters A to Z.
 */
export async function searchMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  query: string,
  { actionType, ...options }: SearchOptions = {},
): Promise<SearchPage> {
  const words = query.trim();
  if (!words) return { messages: [], hasMore: false };
  if (actionType) return getMessagesByActionType(db, chatId, actionType, options);
  const matches = sql`${buildChatMessagesCondition(chatId)} AND ${buildTextSearchCondition(words)}`;
  return readSearchPage(db, [matches], options);
}

/** Returns a page of the visible messages with this type of content, such as "red_packet". */
export function getMessagesByActionType(
  db: DatabaseOrTransaction,
  chatId: string,
  actionType: string,
  options: MessagePageOptions = {},
): Promise<SearchPage> {
  const matches = sql`${buildChatMessagesCondition(chatId)} AND ${messageActionTypeSql} = ${actionType}`;
  return readSearchPage(db, [matches], options);
}

/** Returns an SQL condition for the visible messages of the user and the roles. */
const buildChatMessagesCondition = (chatId: string): SqlWithParams =>
  sql`${buildVisibleMessagesCondition(chatId)} AND role IN ('user', 'assistant')`;

/**
 * Returns messages that quote one of the given messages, but lack the quoted text. The caller has
 * just downloaded the given messages, and can now add the missing texts.
 */
export async function getBrokenQuoteMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  messageIds: string[],
): Promise<LocalMessage[]> {
  if (messageIds.length === 0) return [];
  const content = sql`CASE WHEN json_valid(content) THEN content ELSE '{}' END`;
  // First search the content for "contentUnavailable" as plain text, because parsing the JSON of
  // every message would be slow.
  return selectMessages(
    db,
    sql`WHERE chat_id = ${chatId}
    AND instr(content, 'contentUnavailable') > 0
    AND json_extract(${content}, '$.quotedMessage.contentUnavailable') = 1
    AND json_extract(${content}, '$.quotedMessage.id') ${buildInCondition(messageIds)}`,
  );
}
