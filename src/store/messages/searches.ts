import type { LocalMessage } from '@/model';
import { messageActionTypeSql, messageGroupSenderIdSql } from '../db/schema';
import { sql, type Sql } from '../db/sql';
import { NEWEST_FIRST, OLDEST_FIRST, olderThan, oneOf, selectMessages, visibleIn } from './queries';
import type { Source } from './source';
import type { PageOptions, SearchPage } from './types';

/** All visible transfers of a chat, oldest first. */
export const getVisibleTransferMessages = (
  source: Source,
  chatId: string,
): Promise<LocalMessage[]> =>
  selectMessages(
    source,
    sql`WHERE ${visibleIn(chatId)} AND ${messageActionTypeSql} = 'transfer' ${OLDEST_FIRST}`,
  );

export const getGiftMessages = (
  source: Source,
  chatId: string,
  options: PageOptions = {},
): Promise<SearchPage> =>
  readPage(source, sql`${visibleIn(chatId)} AND ${messageActionTypeSql} = 'gift'`, options);

interface MemberMessagesOptions extends PageOptions {
  isCurrentUser?: boolean;
  /** The ids under which the member is known. */
  senderIds?: string[];
}

/** What one member of a group has said. */
export async function getMemberMessages(
  source: Source,
  chatId: string,
  { isCurrentUser, senderIds = [], ...options }: MemberMessagesOptions = {},
): Promise<SearchPage> {
  if (isCurrentUser) return readPage(source, sql`${visibleIn(chatId)} AND role = 'user'`, options);
  const ids = [...new Set(senderIds.filter(Boolean))];
  // One read for each id, since only then the index gives the newest messages first.
  const found = await Promise.all(
    ids.map((id) =>
      readNewest(
        source,
        sql`${visibleIn(chatId)} AND role = 'assistant' AND ${messageGroupSenderIdSql} = ${id}`,
        options,
      ),
    ),
  );
  return toPage(found.flat().sort(byNewest), options);
}

interface SearchOptions extends PageOptions {
  /** Finds the messages of this kind, whatever they say. */
  actionType?: string;
}

/** Messages that contain the words, ignoring the case of the letters A to Z. */
export async function searchMessages(
  source: Source,
  chatId: string,
  query: string,
  { actionType, ...options }: SearchOptions = {},
): Promise<SearchPage> {
  const words = query.trim();
  if (!words) return { messages: [], hasMore: false };
  const matches = actionType
    ? sql`${messageActionTypeSql} = ${actionType}`
    : sql`(${contains(SEARCHABLE_TEXT, words)} OR ${containsAcrossMarks(words)})`;
  return readPage(
    source,
    sql`${visibleIn(chatId)} AND role IN ('user', 'assistant') AND ${matches}`,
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

/** A typed "42" or "[1]" is valid JSON and yet bare text. */
const SEARCHABLE_TEXT: Sql = {
  text: `CASE WHEN json_valid(content) AND json_type(content, '$.type') = 'text' THEN ${SEARCHABLE_FIELDS.map(
    (field) => `COALESCE(json_extract(content, '$.${field}'), '')`,
  ).join(` || ' ' || `)} ELSE content END`,
  params: [],
};

const contains = (text: Sql, words: string): Sql => sql`instr(lower(${text}), lower(${words})) > 0`;

/** Words may begin before a bold one and end in it. Few messages have any, and only those are read. */
const containsAcrossMarks = (words: string): Sql =>
  sql`instr(content, '**') > 0 AND ${contains(sql`replace(${SEARCHABLE_TEXT}, '**', '')`, words)}`;

/** Stored messages whose quote of one of the given messages was made while that one was missing. */
export async function getBrokenQuoteMessages(
  source: Source,
  chatId: string,
  messageIds: string[],
): Promise<LocalMessage[]> {
  if (messageIds.length === 0) return [];
  const content = sql`CASE WHEN json_valid(content) THEN content ELSE '{}' END`;
  // Looking for the word first spares nearly every message the parsing.
  return selectMessages(
    source,
    sql`WHERE chat_id = ${chatId}
    AND instr(content, 'contentUnavailable') > 0
    AND json_extract(${content}, '$.quotedMessage.contentUnavailable') = 1
    AND json_extract(${content}, '$.quotedMessage.id') ${oneOf(messageIds)}`,
  );
}

const pageLimit = ({ limit = 30 }: PageOptions): number => Math.min(100, Math.max(1, limit));

/** One message more than the page shows tells whether there is another page. */
const readNewest = (
  source: Source,
  condition: Sql,
  options: PageOptions,
): Promise<LocalMessage[]> =>
  selectMessages(
    source,
    sql`WHERE ${condition} ${olderThan(options.cursor)} ${NEWEST_FIRST} LIMIT ${pageLimit(options) + 1}`,
  );

const readPage = async (
  source: Source,
  condition: Sql,
  options: PageOptions,
): Promise<SearchPage> => toPage(await readNewest(source, condition, options), options);

function toPage(found: LocalMessage[], options: PageOptions): SearchPage {
  const messages = found.slice(0, pageLimit(options));
  const last = messages.at(-1);
  if (!last || found.length === messages.length) return { messages, hasMore: false };
  return { messages, hasMore: true, nextCursor: { createdAt: last.createdAt, id: last.id } };
}

const byNewest = (a: LocalMessage, b: LocalMessage): number =>
  b.createdAt - a.createdAt || (a.id < b.id ? 1 : -1);
