import type { MessageRole, SyncStatus } from '@/model';
import { sql, type Sql } from './sql';

/** One row of the table "messages". Times are milliseconds since the epoch, flags 0 or 1. */
export interface MessageRow {
  id: string;
  chat_id: string;
  role: MessageRole;
  content: string;
  created_at: number;
  blocked_when_sent: number | null;
  show_voice_guide: number | null;
  version: number | null;
  sync_status: SyncStatus | null;
  synced_at: number | null;
  server_message_id: string | null;
  error: number | null;
}

/** One row of the table "sync_meta". */
export interface SyncMetaRow {
  chat_id: string;
  last_synced_at: number | null;
  oldest_message_id: string | null;
  newest_message_id: string | null;
  server_cursor: string | null;
  is_migrated: number | null;
  pending_upload_count: number | null;
  clear_messages_ts: number | null;
  /** JSON text of the stretches of the chat's history that are complete here. */
  complete_stretches: string | null;
}

export const MESSAGE_COLUMNS = [
  'id',
  'chat_id',
  'role',
  'content',
  'created_at',
  'blocked_when_sent',
  'show_voice_guide',
  'version',
  'sync_status',
  'synced_at',
  'server_message_id',
  'error',
] as const satisfies (keyof MessageRow)[];

/*
 * Two fields of a message's JSON content that have an index. SQLite uses it only for a query that
 * repeats the index's expression word for word.
 */

/** The action's type, null when the content is bare text. */
export const messageActionTypeSql: Sql = sql`CASE WHEN json_valid("content") THEN "content" ->> '$.type' END`;

/** In a group: the member who sent a role's message. */
export const messageGroupSenderIdSql: Sql = sql`CASE WHEN json_valid("content") THEN "content" ->> '$.groupSenderId' END`;
