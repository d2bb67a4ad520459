/*
 * Reads and writes the messages of conversations. Imported messages are validated one by one,
 * checked against the senders allowed in the conversation and inserted in one transaction. Listing
 * goes the other way: it pages through rows by client time and row id and converts them to the
 * app's format, with JSON parsed and integers turned into booleans. Functions here do not check
 * who is asking, so callers must first look up the conversation for the user.
 */
import { z } from 'zod';
import { serverMsgSchema } from '@/model';
import type { FetchedBackendMessage, MessageUploadResult, ServerMessagePage } from '@/store/sync';
import type { BackendContext } from '../context';
import { notFound } from '../http/errors';
import { createPagingCursor, parsePagingCursor, toPage } from '../http/paging';
import type { ConversationRow } from './conversations';

export const messageSchema = z.object({
  clientMessageId: z.string().min(1).max(100),
  clientMessageTs: z.number().int().positive(),
  senderId: z.string(),
  senderType: z.enum(['USER', 'BOT']),
  blockedWhenSent: z.boolean().nullish(),
  content: serverMsgSchema,
  quotedClientMessageId: z.string().max(100).nullish(),
});

type NewMessage = z.infer<typeof messageSchema>;

/**
 * A row as SQLite returns it. The flags are integers, 0 or 1, because SQLite has no boolean type.
 */
export interface MessageRow {
  /**
   * Reflects the order of storing, which can differ from the order of `client_message_ts`, for
   * example when old messages are imported late.
   */
  id: number;
  cid: string;
  client_message_id: string;
  client_message_ts: number;
  sender_id: string;
  sender_type: 'USER' | 'BOT';
  blocked_when_sent: number;
  /**
   * JSON text that must be parsed before use.
   */
  content: string;
  /**
   * Refers to the quoted message by its client id, not by its row id.
   */
  quoted_client_message_id: string | null;
  is_recalled: number;
  is_peeked: number;
}

/**
 * Stores messages that the app has created. Skips messages whose client id is already stored, and
 * invalid messages.
 */
export function importMessages(
  context: BackendContext,
  chat: ConversationRow,
  messages: unknown[],
): MessageUploadResult[] {
  const { db } = context;
  // Read once for the whole batch. It combines the role of a single chat with the members of a
  // group, so the same check works for both kinds of conversation.
  const allowedSenders = getAllowedSenders(context, chat);
  return db.transaction(() =>
    messages.map((input): MessageUploadResult => {
      const message = messageSchema.safeParse(input);
      // The sender must match its type: a role's id sent with the type USER fails. Validation
      // comes first because `data` exists only after it succeeds.
      if (
        !message.success ||
        !allowedSenders[message.data.senderType].includes(message.data.senderId)
      ) {
        // The entry may be null or lack an id, and the result still needs one. The app then gets
        // an empty string.
        const { clientMessageId = '' } = (input ?? {}) as { clientMessageId?: string };
        return { clientMessageId, messageId: '', status: 'failed' };
      }
      const { clientMessageId } = message.data;
      // The insertion below has no conflict clause, so duplicates must be found beforehand. The
      // query also sees rows inserted earlier in this transaction: if a client id occurs twice in
      // a batch, the second entry is reported as 'exists'.
      const existingId = db
        .prepare('SELECT id FROM messages WHERE cid = ? AND client_message_id = ?')
        .pluck()
        .get(chat.cid, clientMessageId);
      if (existingId) return { clientMessageId, messageId: String(existingId), status: 'exists' };
      const messageId = String(addMessageToConversation(context, chat.cid, message.data));
      return { clientMessageId, messageId, status: 'created' };
    }),
  )();
}

/** Returns the ids of all possible senders in a conversation, including deleted roles. */
const getAllowedSenders = ({ db }: BackendContext, { cid, user_id: userId }: ConversationRow) => ({
  USER: [userId],
  BOT: db
    .prepare(
      `SELECT bot_id FROM conversations WHERE cid = :cid AND bot_id IS NOT NULL
       UNION SELECT bot_id FROM group_members WHERE cid = :cid`,
    )
    .pluck()
    .all({ cid }) as string[],
});

/**
 * Checks neither the sender nor duplicates; that is up to the caller. Returns the new row id,
 * which can be a number or a bigint, so `importMessages` converts it to text.
 */
export function addMessageToConversation({ db }: BackendContext, cid: string, message: NewMessage) {
  return db
    .prepare(
      `INSERT INTO messages (cid, client_message_id, client_message_ts, sender_id, sender_type,
         blocked_when_sent, content, quoted_client_message_id)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    )
    .run(
      cid,
      message.clientMessageId,
      message.clientMessageTs,
      message.senderId,
      message.senderType,
      Number(message.blockedWhenSent ?? false),
      JSON.stringify(message.content),
      message.quotedClientMessageId ?? null,
    ).lastInsertRowid;
}

/** Returns a page of a conversation, newest messages first. */
export function listMessages(
  { db }: BackendContext,
  chat: ConversationRow,
  { limit, loadMoreKey }: { limit: number; loadMoreKey?: string },
): ServerMessagePage {
  // Clearing hides messages by row id, not by time. With `cleared_up_to` at 40, message 41 is
  // listed even if its client time is older than that of message 40. The left join keeps messages
  // that are not favorites. The pair of time and id continues exactly after the previous page,
  // even if several messages have the same time.
  const rows = db
    .prepare(
      `SELECT m.*, f.id IS NOT NULL AS is_favorited
       FROM messages m LEFT JOIN favorites f ON f.message_id = m.id
       WHERE m.cid = :cid AND m.id > :cleared AND (m.client_message_ts, m.id) < (:time, :id)
       ORDER BY m.client_message_ts DESC, m.id DESC LIMIT :limit`,
    )
    .all({
      ...parsePagingCursor(loadMoreKey),
      cid: chat.cid,
      cleared: chat.cleared_up_to,
      limit: limit + 1,
    }) as (MessageRow & { is_favorited: number })[];
  // The cursor must contain the columns that the query sorts by, in the same order.
  const { items, ...page } = toPage(rows, limit, (last) =>
    createPagingCursor(last.client_message_ts, last.id),
  );
  return { messages: items.map(convertMessageForApp), ...page };
}

/**
 * An absent quote becomes undefined, so the field is left out of the JSON reply.
 */
const convertMessageForApp = (
  row: MessageRow & { is_favorited: number },
): FetchedBackendMessage => ({
  messageId: String(row.id),
  clientMessageId: row.client_message_id,
  clientMessageTs: row.client_message_ts,
  senderId: row.sender_id,
  senderType: row.sender_type,
  blockedWhenSent: row.blocked_when_sent === 1,
  content: JSON.parse(row.content) as FetchedBackendMessage['content'],
  quotedClientMessageId: row.quoted_client_message_id ?? undefined,
  isRecalled: row.is_recalled === 1,
  isPeeked: row.is_peeked === 1,
  isFavorited: row.is_favorited === 1,
});

/**
 * Finds recalled and cleared messages too, because it does not filter by either state. Client ids
 * are looked up within one conversation, so the `cid` is required.
 */
export function getMessageOrThrow(
  { db }: BackendContext,
  cid: string,
  clientMessageId: string,
): MessageRow {
  const message = db
    .prepare('SELECT * FROM messages WHERE cid = ? AND client_message_id = ?')
    .get(cid, clientMessageId) as MessageRow | undefined;
  if (!message) throw notFound('MessageNotFound');
  return message;
}
