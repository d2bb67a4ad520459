import type { LocalMessage } from '@/model';
import { messageActionTypeSql, messageGroupSenderIdSql } from '../db/schema';
import { sql } from '../db/sql';
import type { DatabaseOrTransaction } from './sqlExecutor';
import {
  buildInCondition,
  buildVisibleMessagesCondition,
  OLDEST_FIRST,
  selectMessages,
} from './queries';
import {
  buildSearchPage,
  compareNewestFirst,
  readNewestMatchingMessages,
  readSearchPage,
} from './searchPages';
import { buildTextCondition } from './textCondition';
import type { MessagePageOptions, SearchPage } from './types';

/** Returns all visible transfers of a chat, oldest first. */
export const getVisibleTransferMessages = (
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<LocalMessage[]> =>
  selectMessages(
    db,
    sql`WHERE ${buildVisibleMessagesCondition(chatId)} AND ${messageActionTypeSql} = 'transfer' ${OLDEST_FIRST}`,
  );

/** Returns the visible gifts of a chat, page by page. */
export const getGiftMessages = (
  db: DatabaseOrTransaction,
  chatId: string,
  options: MessagePageOptions = {},
): Promise<SearchPage> =>
  readSearchPage(
    db,
    sql`${buildVisibleMessagesCondition(chatId)} AND ${messageActionTypeSql} = 'gift'`,
    options,
  );

interface MessagesBySenderOptions extends MessagePageOptions {
  /** Whether to return the user's own messages. If true, `senderIds` is ignored. */
  isCurrentUser?: boolean;
  /** The role's ids on this device and on the server. A message may contain either id. */
  senderIds?: string[];
}

/** Returns a page of the visible messages that a group member or the user has sent. */
export async function getMemberMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  { isCurrentUser, senderIds = [], ...options }: MessagesBySenderOptions = {},
): Promise<SearchPage> {
  if (isCurrentUser)
    return readSearchPage(
      db,
      sql`${buildVisibleMessagesCondition(chatId)} AND role = 'user'`,
      options,
    );
  const ids = [...new Set(senderIds.filter(Boolean))];
  // Run one query per id, because SQLite can then read the newest messages from the index without
  // sorting.
  const found = await Promise.all(
    ids.map((id) =>
      readNewestMatchingMessages(
        db,
        sql`${buildVisibleMessagesCondition(chatId)} AND role = 'assistant' AND ${messageGroupSenderIdSql} = ${id}`,
        options,
      ),
    ),
  );
  return buildSearchPage(found.flat().sort(compareNewestFirst), options);
}

interface SearchOptions extends MessagePageOptions {
  /**
   * If set, the search returns all messages of this type, such as "gift", and does not search their
   * text for the query.
   */
  actionType?: string;
}

/**
 * Returns visible messages that contain the query, or none if the query is empty. Ignores case only
 * for the letters A to Z.
 */
export async function searchMessages(
  db: DatabaseOrTransaction,
  chatId: string,
  query: string,
  { actionType, ...options }: SearchOptions = {},
): Promise<SearchPage> {
  const words = query.trim();
  if (!words) return { messages: [], hasMore: false };
  const matches = actionType
    ? sql`${messageActionTypeSql} = ${actionType}`
    : buildTextCondition(words);
  return readSearchPage(
    db,
    sql`${buildVisibleMessagesCondition(chatId)} AND role IN ('user', 'assistant') AND ${matches}`,
    options,
  );
}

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
