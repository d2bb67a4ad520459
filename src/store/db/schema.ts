import type { MessageSenderType, SyncStatus } from '@/model';
import { sql, type SqlWithParams } from './sql';

/** A row of the table "messages". Times are in milliseconds since 1970, flags are 0 or 1. */
export interface MessageRow {
  id: string;
  chat_id: string;
  role: MessageSenderType;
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

/** A row of the table "sync_meta": how far a chat is synchronized with the server. */
export interface SyncMetaRow {
  chat_id: string;
  last_synced_at: number | null;
  oldest_message_id: string | null;
  newest_message_id: string | null;
  server_cursor: string | null;
  is_migrated: number | null;
  pending_upload_count: number | null;
  clear_messages_ts: number | null;
  /** The time ranges for which this device has all messages of the chat, as JSON. */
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
 * SQL expressions for the indexed fields of the JSON content. Use exactly these expressions in
 * queries, because SQLite does not use the index for others.
 */

/**
 * SQL for the type in a message's JSON content. The result is null if the content is plain text.
 */
export const messageActionTypeSql: SqlWithParams = sql`CASE WHEN json_valid("content") THEN "content" ->> '$.type' END`;

export const messageGroupSenderIdSql: SqlWithParams = sql`CASE WHEN json_valid("content") THEN "content" ->> '$.groupSenderId' END`;
