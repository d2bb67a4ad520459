import type { ServerLastMessage } from '@/roles/contacts/lastMessagesApi';
import type { BackendContext } from '../context';
import { addServerOrigin } from '../files/fileUrls';
import { notFound } from '../http/errors';
import type { UserRequest } from '../http/route';
import type { Locale } from '../http/texts';
import { getMessageTypeName } from './messageTypeNames';

export interface ConversationRow {
  cid: string;
  user_id: string;
  type: string;
  bot_id: string | null;
  personalization: string;
  created_at: number;
  clear_messages_ts: number | null;
  cleared_up_to: number;
  /** The name of a group. Null for all other conversations. */
  name: string | null;
  avatar: string | null;
  updated_at: number | null;
  dismissed: number;
}

/** Returns a conversation of this user. Throws if the conversation belongs to another user. */
export function getConversationOrThrow(
  { db }: BackendContext,
  userId: string,
  cid: string,
): ConversationRow {
  const conversation = db
    .prepare('SELECT * FROM conversations WHERE cid = ? AND user_id = ?')
    .get(cid, userId) as ConversationRow | undefined;
  if (!conversation) throw notFound('ConversationNotFound');
  return conversation;
}

/**
 * Like `getConversationOrThrow`, but also throws for groups that the user has deleted
 * (`dismissed`), because these groups are read-only.
 */
export function getWritableConversationOrThrow(
  context: BackendContext,
  userId: string,
  cid: string,
) {
  const conversation = getConversationOrThrow(context, userId, cid);
  if (conversation.dismissed) throw notFound('GroupDismissed');
  return conversation;
}

/**
 * Hides all messages that have arrived so far. The server finds them by `cleared_up_to`, the id of
 * the newest message, because the messages' times come from the clocks of different phones.
 */
export function clearConversation({ db, model, now }: BackendContext, { cid }: ConversationRow) {
  model.deleteHistory?.(cid);
  const clearMessagesTs = now();
  db.prepare(
    `UPDATE conversations SET clear_messages_ts = ?,
       cleared_up_to = (SELECT coalesce(max(id), 0) FROM messages WHERE cid = conversations.cid)
     WHERE cid = ?`,
  ).run(clearMessagesTs, cid);
  return { clearMessagesTs };
}

/**
 * Lists the user's conversations with a preview of the last message. Leaves out dismissed groups.
 */
export function listConversations(context: BackendContext, request: UserRequest, type?: string) {
  const chats = context.db
    .prepare(
      `SELECT * FROM conversations
       WHERE user_id = :userId AND dismissed = 0 AND (:type IS NULL OR type = :type)
       ORDER BY created_at DESC, rowid DESC`,
    )
    .all({ userId: request.userId, type: type ?? null }) as ConversationRow[];
  const previews = readMessagePreviews(
    context,
    request,
    chats.map(({ cid }) => cid),
  );
  const previewOf = new Map(previews.map((preview) => [preview.cid, preview]));
  return chats.map((chat) => ({
    cid: chat.cid,
    type: chat.type,
    name: chat.name ?? undefined,
    avatar: addServerOrigin(request.origin, chat.avatar ?? undefined),
    createdAt: chat.created_at,
    updatedAt: chat.updated_at ?? undefined,
    clearMessagesTs: chat.clear_messages_ts ?? undefined,
    ...previewOf.get(chat.cid),
  }));
}

/** Returns the newest visible message of each requested conversation that belongs to the user. */
export function readMessagePreviews(
  { db }: BackendContext,
  { userId, locale }: UserRequest,
  cids: string[],
): ServerLastMessage[] {
  const rows = db
    .prepare(
      `SELECT c.cid, m.content, m.client_message_ts AS lastClientMessageTs
       FROM conversations c JOIN messages m ON m.id = (
         SELECT id FROM messages
         WHERE cid = c.cid AND id > c.cleared_up_to AND is_recalled = 0
         ORDER BY client_message_ts DESC, id DESC LIMIT 1)
       WHERE c.user_id = ? AND c.cid IN (SELECT value FROM json_each(?))`,
    )
    .all(userId, JSON.stringify(cids)) as {
    cid: string;
    content: string;
    lastClientMessageTs: number;
  }[];
  return rows.map(({ content, ...row }) => ({
    ...row,
    lastMessagePreview: createMessagePreview(content, locale),
  }));
}

function createMessagePreview(content: string, locale: Locale): string {
  const { type, ...action } = JSON.parse(content) as Record<string, unknown>;
  // Do not reveal the text of a voice message, because the user may not have listened to it yet.
  if (typeof action.content === 'string' && type !== 'voice_message') return action.content;
  return `[${typeof action.name === 'string' ? action.name : getMessageTypeName(String(type), locale)}]`;
}
