/*
 * Converts messages between database rows and the model, and sync metadata from its row. Flags are
 * stored as 1 or 0, and null in a column becomes undefined or a default. A round trip can
 * therefore change a message: without a version or status, it comes back with 1 and "pending".
 */
import { OFFICIAL_ASSISTANT_ID, type LocalMessage, type SyncMeta } from '@/model';
import type { SyncMetaRow, MessageRow } from '../db/schema';

export const rowToMessage = (row: MessageRow): LocalMessage => ({
  id: row.id,
  role: row.role,
  content: row.content,
  createdAt: row.created_at,
  blockedWhenSent: row.blocked_when_sent === 1,
  showVoiceGuide: row.show_voice_guide === 1,
  version: row.version ?? 1,
  syncStatus: row.sync_status ?? 'pending',
  syncedAt: row.synced_at ?? undefined,
  serverMessageId: row.server_message_id ?? undefined,
  error: row.error === 1,
});

/**
 * The chat's id is a parameter because `rowToMessage` drops it.
 */
export function messageToRow(chatId: string, message: LocalMessage): MessageRow {
  // Never upload messages of the official assistant, which come from the server.
  const isOfficial = chatId === OFFICIAL_ASSISTANT_ID;
  // In the official chat, "synced" replaces even a status that the message already has. The
  // current time only fills in a missing `syncedAt`.
  return {
    id: message.id,
    chat_id: chatId,
    role: message.role,
    content: message.content,
    created_at: message.createdAt,
    blocked_when_sent: message.blockedWhenSent ? 1 : 0,
    show_voice_guide: message.showVoiceGuide ? 1 : 0,
    version: message.version ?? 1,
    sync_status: isOfficial ? 'synced' : (message.syncStatus ?? 'pending'),
    synced_at: message.syncedAt ?? (isOfficial ? Date.now() : null),
    server_message_id: message.serverMessageId ?? null,
    error: message.error ? 1 : 0,
  };
}

export const rowToSyncMeta = (row: SyncMetaRow): SyncMeta => ({
  chatId: row.chat_id,
  lastSyncedAt: row.last_synced_at ?? 0,
  oldestMessageId: row.oldest_message_id ?? undefined,
  newestMessageId: row.newest_message_id ?? undefined,
  serverCursor: row.server_cursor ?? undefined,
  isMigrated: row.is_migrated === 1,
  pendingUploadCount: row.pending_upload_count ?? 0,
  clearMessagesTs: row.clear_messages_ts ?? undefined,
});
