import { sql, type SqlWithParams } from '../db/sql';

const SEARCHABLE_FIELDS = [
  'content',
  'message',
  'note',
  'name',
  'completion',
  'status_content',
  'description',
];

const CONCATENATED_FIELDS_SQL = SEARCHABLE_FIELDS.map(
  (field) => `COALESCE(json_extract(content, '$.${field}'), '')`,
).join(" || ' ' || ");

/**
 * An SQL expression for the searchable text of a message. The column `content` contains a JSON
 * object with a `type`, or plain text. Text such as "42" is plain text, although it is valid JSON.
 */
const SEARCHABLE_TEXT_SQL: SqlWithParams = {
  text: `CASE WHEN json_valid(content) AND json_type(content, '$.type') = 'text'
    THEN ${CONCATENATED_FIELDS_SQL} ELSE content END`,
  params: [],
};

const buildSubstringCondition = (text: SqlWithParams, words: string): SqlWithParams =>
  sql`instr(lower(${text}), lower(${words})) > 0`;

/**
 * Returns an SQL condition that finds the words even if some of them are bold, because it ignores
 * the marks "**". Removing the marks is slow, so the condition first checks whether the message has
 * any.
 */
const buildSearchSqlIgnoringBoldMarkers = (words: string): SqlWithParams =>
  sql`instr(content, '**') > 0 AND ${buildSubstringCondition(sql`replace(${SEARCHABLE_TEXT_SQL}, '**', '')`, words)}`;

/**
 * Returns an SQL condition that finds messages whose text contains `words`, even if some of the
 * words are bold.
 */
export const buildTextSearchCondition = (words: string): SqlWithParams =>
  sql`(${buildSubstringCondition(SEARCHABLE_TEXT_SQL, words)} OR ${buildSearchSqlIgnoringBoldMarkers(words)})`;
