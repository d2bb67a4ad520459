import { sql, type Sql } from '../db/sql';

const SEARCHABLE_FIELDS = [
  'content',
  'message',
  'note',
  'name',
  'completion',
  'status_content',
  'description',
];

const JOINED_FIELDS_SQL = SEARCHABLE_FIELDS.map(
  (field) => `COALESCE(json_extract(content, '$.${field}'), '')`,
).join(" || ' ' || ");

/**
 * SQL for the searchable text of a message. For JSON content, this is the text of its fields.
 * Content without a type is plain text, even if it is valid JSON, such as "42" or "[1]".
 */
const SEARCHABLE_TEXT_SQL: Sql = {
  text: `CASE WHEN json_valid(content) AND json_type(content, '$.type') = 'text'
    THEN ${JOINED_FIELDS_SQL} ELSE content END`,
  params: [],
};

const buildContainsCondition = (text: Sql, words: string): Sql =>
  sql`instr(lower(${text}), lower(${words})) > 0`;

/**
 * Returns an SQL condition that finds the words even if some of them are bold, because it ignores
 * the marks "**". Removing the marks is slow, so the condition first checks whether the message has
 * any.
 */
const buildContainsIgnoringBoldCondition = (words: string): Sql =>
  sql`instr(content, '**') > 0 AND ${buildContainsCondition(sql`replace(${SEARCHABLE_TEXT_SQL}, '**', '')`, words)}`;

/** Returns an SQL condition that finds messages whose text contains the words. */
export const buildTextCondition = (words: string): Sql =>
  sql`(${buildContainsCondition(SEARCHABLE_TEXT_SQL, words)} OR ${buildContainsIgnoringBoldCondition(words)})`;
