export interface Migration {
  tag: string;
  /**
   * A timestamp in milliseconds. Must be later than the timestamps of all earlier migrations.
   * Otherwise, existing databases would skip the migration.
   */
  when: number;
  statements: string[];
}

/** All changes to the schema, oldest first. Never change a migration that was released. */
export const MIGRATIONS: readonly Migration[] = [
  {
    tag: '0000_tables',
    when: 1764816542289,
    statements: [
      `CREATE TABLE messages (
        id text PRIMARY KEY NOT NULL,
        chat_id text NOT NULL,
        role text NOT NULL,
        content text NOT NULL,
        created_at integer NOT NULL,
        blocked_when_sent integer DEFAULT false,
        version integer DEFAULT 1,
        sync_status text DEFAULT 'pending',
        synced_at integer,
        server_message_id text,
        error integer DEFAULT false
      )`,
      'CREATE INDEX idx_chat_created ON messages (chat_id, created_at)',
      'CREATE INDEX idx_sync_status ON messages (sync_status)',
      'CREATE INDEX idx_chat_sync ON messages (chat_id, sync_status)',
      `CREATE TABLE sync_meta (
        chat_id text PRIMARY KEY NOT NULL,
        last_synced_at integer DEFAULT 0,
        oldest_message_id text,
        newest_message_id text,
        server_cursor text,
        is_migrated integer DEFAULT false,
        pending_upload_count integer DEFAULT 0
      )`,
    ],
  },
  {
    tag: '0001_clear_time',
    when: 1767596233483,
    statements: ['ALTER TABLE sync_meta ADD clear_messages_ts integer'],
  },
  {
    tag: '0002_voice_guide',
    when: 1768096960516,
    statements: ['ALTER TABLE messages ADD show_voice_guide integer DEFAULT false'],
  },
  {
    tag: '0003_search_indexes',
    when: 1787308471146,
    statements: [
      `CREATE INDEX IF NOT EXISTS idx_chat_user_created ON messages (chat_id, created_at, id)
        WHERE "messages"."role" = 'user'`,
      `CREATE INDEX IF NOT EXISTS idx_chat_group_sender_created
        ON messages (chat_id, role, CASE WHEN json_valid("content") THEN "content" ->> '$.groupSenderId' END, created_at, id)`,
      `CREATE INDEX IF NOT EXISTS idx_chat_action_type_created
        ON messages (chat_id, CASE WHEN json_valid("content") THEN "content" ->> '$.type' END, created_at, id)`,
    ],
  },
  {
    tag: '0004_complete_stretches',
    when: 1797984000000,
    statements: [
      'ALTER TABLE sync_meta ADD complete_stretches text',
      'CREATE TABLE deleted_messages (id text PRIMARY KEY NOT NULL) WITHOUT ROWID',
      // Ignore inserts of deleted messages, because the server may still return these messages.
      `CREATE TRIGGER keep_deleted BEFORE INSERT ON messages
        WHEN EXISTS (SELECT 1 FROM deleted_messages WHERE id = NEW.id)
        BEGIN SELECT RAISE(IGNORE); END`,
      // An index of the messages that quote a message which is missing on this device. Whenever
      // messages arrive from the server, the app uses this index to find and complete such quotes.
      `CREATE INDEX idx_chat_broken_quotes ON messages (chat_id)
        WHERE instr(content, 'contentUnavailable') > 0`,
      // Earlier versions did not upload a role's voice message until its audio was created. Upload
      // these messages now.
      `UPDATE messages SET sync_status = 'pending' WHERE sync_status = 'local'
        AND role = 'assistant'`,
    ],
  },
];
