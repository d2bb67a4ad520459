/*
 * Connects the chat endpoints to the database: messages, conversations, their appearance and the
 * flags for finished imports. Handlers validate the request, resolve the conversation for the user
 * and only then run SQL, which mostly filters by conversation or message id alone. Longer work is
 * passed on to the functions for messages and conversations. Deleting, recalling or editing a
 * user's message also clears the history that the AI model keeps, so that the model does not go on
 * using the old text.
 */
import { z } from 'zod';
import { serverMsgSchema } from '@/model';
import type { BackendContext } from '../context';
import { charge, requireSufficientBalance } from '../economy/balance';
import { badRequest } from '../http/errors';
import { pagingParametersSchema } from '../http/paging';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import {
  clearConversation,
  getConversationOrThrow,
  getWritableConversationOrThrow,
  listConversations,
  readMessagePreviews,
} from './conversations';
import { getMessageOrThrow, importMessages, listMessages, type MessageRow } from './messages';

const chatIdSchema = z.object({ cid: z.string() });
const chatAndMessageIdSchema = chatIdSchema.extend({ clientMessageId: z.string() });
/**
 * Accepts any content with a type. The app sends edited messages in the format of its local
 * storage, which may lack fields that are required for new messages.
 */
const editedMessageSchema = z.object({
  content: serverMsgSchema.or(z.looseObject({ type: z.string() })),
});
/** Price for reading a message that a role has recalled. In Pirra, the app's currency. */
const PRICE_OF_READING_RECALLED_MESSAGE = 3;
/**
 * Applies only to the message import, whose batches can contain up to 500 messages.
 */
const MAX_MESSAGE_IMPORT_BYTES = 16 * 1024 * 1024;

export const createChatRoutes = (context: BackendContext): Route[] => {
  const { db } = context;
  // Used for reading and for changes to existing data. The import of new messages calls
  // `getWritableConversationOrThrow` instead, which refuses dismissed groups.
  const findChat = (request: UserRequest, cid: string) =>
    getConversationOrThrow(context, request.userId, cid);
  // Reads the ids from the body, so it suits only routes that send both there. The conversation is
  // resolved first because `getMessageOrThrow` does not check the user.
  const findMessage = (request: UserRequest) => {
    const { cid, clientMessageId } = request.body(chatAndMessageIdSchema);
    return getMessageOrThrow(context, findChat(request, cid).cid, clientMessageId);
  };
  /**
   * Called when a message was deleted, recalled or edited. If the message is the user's, deletes
   * the AI model's whole history of the conversation, because the model cannot delete a single
   * message.
   */
  const deleteModelHistory = ({ cid, sender_type }: Pick<MessageRow, 'cid' | 'sender_type'>) => {
    if (sender_type === 'USER') context.model.deleteHistory?.(cid);
  };

  return [
    createAuthenticatedRoute('GET', '/v1/chat/messages/query/messages/actions', (request) => {
      // After `cid` is taken out, `page` holds the limit and the optional key for the next page,
      // as `listMessages` expects them.
      const { cid, ...page } = request.fields(pagingParametersSchema.extend(chatIdSchema.shape));
      return listMessages(context, findChat(request, cid), page);
    }),
    createAuthenticatedRoute(
      'POST',
      '/v1/chat/sync/messages/batch-import',
      (request) => {
        // The messages stay unchecked here; `importMessages` validates each one and reports
        // failures individually.
        const { cid, messages } = request.body(
          chatIdSchema.extend({ messages: z.array(z.unknown()).max(500) }),
        );
        const chat = getWritableConversationOrThrow(context, request.userId, cid);
        return { results: importMessages(context, chat, messages) };
      },
      { limit: MAX_MESSAGE_IMPORT_BYTES },
    ),
    createAuthenticatedRoute('DELETE', '/v1/chat/messages/manage/batch', (request) => {
      const { cid, clientMessageIds } = request.body(
        chatIdSchema.extend({ clientMessageIds: z.array(z.string()) }),
      );
      // `json_each` turns one bound JSON array into rows, so the statement stays the same for any
      // number of ids: ["a","b"] yields two values. Ids without a message are ignored. `RETURNING`
      // supplies only the two columns that `deleteModelHistory` needs, although the cast names the
      // whole row type.
      const deleted = db
        .prepare(
          `DELETE FROM messages
           WHERE cid = ? AND client_message_id IN (SELECT value FROM json_each(?))
           RETURNING cid, sender_type`,
        )
        .all(findChat(request, cid).cid, JSON.stringify(clientMessageIds)) as MessageRow[];
      // Runs for each deleted row. If only messages of roles were deleted, the model's history
      // stays.
      deleted.forEach(deleteModelHistory);
    }),
    createAuthenticatedRoute('PUT', '/v1/chat/messages/manage/edit', (request) => {
      // The body is parsed twice with different schemas: here for the content and in `findMessage`
      // for the ids. Invalid content is refused before the message is looked up.
      const { content } = request.body(editedMessageSchema);
      const message = findMessage(request);
      db.prepare('UPDATE messages SET content = ? WHERE id = ?').run(
        JSON.stringify(content),
        message.id,
      );
      // The AI model stores the user's texts, so delete the stored texts after an edit. Other
      // edits, such as the new status of a transfer, do not change a text.
      if (content.type === 'text') deleteModelHistory(message);
    }),
    createAuthenticatedRoute('POST', '/v1/chat/messages/manage/recall', (request) => {
      const message = findMessage(request);
      if (message.is_recalled) throw badRequest('Message already recalled');
      // The content stays in the row; recalling only sets a flag.
      db.prepare('UPDATE messages SET is_recalled = 1 WHERE id = ?').run(message.id);
      deleteModelHistory(message);
    }),
    createAuthenticatedRoute('POST', '/v1/chat/messages/manage/peek', (request) => {
      const message = findMessage(request);
      // Refusing a second request here, before the payment, prevents a double charge for the same
      // message.
      if (message.is_peeked) throw badRequest('Message already peeked');
      // Throws before anything is written if the balance is too low.
      requireSufficientBalance(context, request.userId, PRICE_OF_READING_RECALLED_MESSAGE);
      // The flag and the payment belong together. If `charge` throws, the message does not stay
      // marked as read, and a failed update charges nothing.
      db.transaction(() => {
        db.prepare('UPDATE messages SET is_peeked = 1 WHERE id = ?').run(message.id);
        charge(context, request.userId, '查看角色撤回消息', PRICE_OF_READING_RECALLED_MESSAGE);
      })();
    }),

    createAuthenticatedRoute('POST', '/v1/chat/sync/conversations/batch-import', ({ userId }) => ({
      results: db
        .prepare(
          `SELECT c.bot_id AS botId, c.cid FROM conversations c JOIN bots b ON b.id = c.bot_id
           WHERE c.user_id = ? AND b.deleted = 0`,
        )
        .all(userId),
    })),
    createAuthenticatedRoute('POST', '/v1/chat/conversations/query/last-messages', (request) => {
      const { cids } = request.body(z.object({ cids: z.array(z.string()) }));
      return readMessagePreviews(context, request, cids);
    }),
    createAuthenticatedRoute('GET', '/v1/chat/conversations/query/list', (request) => {
      const { type } = request.fields(z.object({ type: z.string().optional() }));
      return { conversations: listConversations(context, request, type) };
    }),
    createAuthenticatedRoute('GET', '/v1/chat/conversations/query/details', (request) => {
      const chat = findChat(request, request.fields(chatIdSchema).cid);
      // The stored settings come last and override the default: a stored source of CUSTOM replaces
      // DEFAULT. A conversation that was never cleared has no `clearMessagesTs` in the reply,
      // because undefined is left out of JSON.
      return {
        createdAt: new Date(chat.created_at).toISOString(),
        clearMessagesTs: chat.clear_messages_ts ?? undefined,
        chatBubbleSource: 'DEFAULT',
        ...(JSON.parse(chat.personalization) as object),
      };
    }),
    createAuthenticatedRoute(
      'PUT',
      '/v1/chat/conversations/preferences/personalization',
      (request) => {
        // `cid` is separated so that it is not saved among the settings.
        const { cid, ...changes } = request.body(chatAppearanceSchema);
        // This lookup also protects the update below, which filters by `cid` alone.
        const before = JSON.parse(findChat(request, cid).personalization) as object;
        // Fields that were not sent keep their stored values, while an explicit null replaces
        // them. Sending only `readStyleItemId` as null removes that style and leaves the bubble
        // settings alone.
        db.prepare('UPDATE conversations SET personalization = ? WHERE cid = ?').run(
          JSON.stringify({ ...before, ...changes }),
          cid,
        );
      },
    ),
    createAuthenticatedRoute('POST', '/v1/chat/conversations/manage/clear', (request) =>
      clearConversation(context, findChat(request, request.body(chatIdSchema).cid)),
    ),

    createAuthenticatedRoute('GET', '/v1/chat/preference', ({ userId }) => {
      const user = db
        .prepare('SELECT memory_imported, chats_imported FROM users WHERE id = ?')
        .get(userId) as { memory_imported: number; chats_imported: number };
      // SQLite stores the flags as 0 or 1; the app expects booleans.
      return {
        memoryImported: user.memory_imported === 1,
        messagesImported: user.chats_imported === 1,
      };
    }),
    createAuthenticatedRoute('POST', '/v1/chat/sync/mark-imported', ({ userId }) => {
      // Setting the flag again changes nothing, so the app can repeat this request.
      db.prepare('UPDATE users SET chats_imported = 1 WHERE id = ?').run(userId);
    }),
    createAuthenticatedRoute('POST', '/v1/chat/sync/mark-memory-imported', ({ userId }) => {
      db.prepare('UPDATE users SET memory_imported = 1 WHERE id = ?').run(userId);
    }),
  ];
};

/**
 * Requires a hash sign and six hexadecimal digits in either case: "#FFaa00" passes, "#fa0" and
 * "red" do not.
 */
const colorSchema = z.string().regex(/^#[0-9a-f]{6}$/i);
const bubbleStyleSchema = z.object({
  backgroundColor: colorSchema,
  borderColor: colorSchema,
  textColor: colorSchema,
});

/**
 * Defined below the routes that use it, which works because handlers run after the module has
 * loaded. Zod drops unknown keys, so only the fields listed here reach the stored settings. The
 * source may be missing but not null, whereas the other settings accept null as a way to reset
 * them.
 */
const chatAppearanceSchema = chatIdSchema.extend({
  chatBubbleSource: z.enum(['DEFAULT', 'CUSTOM', 'STORE_ITEM']).optional(),
  chatBubbleItemId: z.string().max(100).nullish(),
  customChatBubbleConfig: z
    .object({ leftBubble: bubbleStyleSchema, rightBubble: bubbleStyleSchema })
    .nullish(),
  readStyleItemId: z.string().max(100).nullish(),
});
