/*
 * Lets a user mark messages as favorites, remove the marks and page through them, latest mark
 * first. The two writing routes share `findMessage`, which looks up the conversation for the user
 * before the message; the list route filters by user id in its SQL. Listed rows pass through
 * `toFavorite`, which parses the stored JSON and renames message types and transfer statuses to
 * the values of `FavoriteRecord`. One table of types serves both the filter of the query and the
 * conversion of the result.
 */
import { z } from 'zod';
import type { ServerMessageContent } from '@/model';
import type { FavoriteRecord } from '@/store/favorites';
import type { BackendContext } from '../context';
import { pagingParametersSchema, toPage } from '../http/paging';
import { createAuthenticatedRoute } from '../http/route';
import type { Route, UserRequest } from '../http/route';
import { getConversationOrThrow } from './conversations';
import { getMessageOrThrow } from './messages';
import type { MessageRow } from './messages';

const chatAndMessageIdSchema = z.object({ cid: z.string(), clientMessageId: z.string() });
const favoriteListQuerySchema = pagingParametersSchema.extend({
  type: z.enum(['TEXT', 'IMAGE', 'AUDIO', 'TRANSFER']).optional(),
});

/**
 * The join selects `m.*`, so `id` is the id of the message. The favorite's own id needs the alias
 * `favorite_id` to stay apart from it.
 */
type FavoriteRow = MessageRow & { favorite_id: number };

export const createFavoriteRoutes = (context: BackendContext): Route[] => {
  // The message lookup knows nothing about users, so the conversation must be looked up with the
  // user's id first. Without that step, a known `cid` would be enough to reach a message.
  const findMessage = (request: UserRequest) => {
    const { cid, clientMessageId } = request.body(chatAndMessageIdSchema);
    getConversationOrThrow(context, request.userId, cid);
    return getMessageOrThrow(context, cid, clientMessageId);
  };
  return [
    createAuthenticatedRoute('POST', '/v1/chat/messages/favorites', (request) => {
      // `findMessage` runs while the arguments are evaluated, so nothing is inserted if it throws.
      // `OR IGNORE` skips a row that would break a uniqueness constraint instead of failing.
      context.db
        .prepare('INSERT OR IGNORE INTO favorites (user_id, message_id) VALUES (?, ?)')
        .run(request.userId, findMessage(request).id);
    }),
    createAuthenticatedRoute('DELETE', '/v1/chat/messages/favorites', (request) => {
      context.db.prepare('DELETE FROM favorites WHERE message_id = ?').run(findMessage(request).id);
    }),
    createAuthenticatedRoute('GET', '/v1/chat/messages/favorites', (request) => {
      // A missing or non-numeric `loadMoreKey` becomes NaN, and the first page then starts below
      // the largest safe integer. With the key "7", the page holds favorites with ids below 7. One
      // row more than the limit is requested, which shows whether another page follows without a
      // count query.
      const { limit, loadMoreKey, type } = request.fields(favoriteListQuerySchema);
      const rows = context.db
        .prepare(
          `SELECT m.*, f.id AS favorite_id FROM favorites f JOIN messages m ON m.id = f.message_id
           WHERE f.user_id = :userId AND f.id < :before
             AND (:kind IS NULL OR m.content ->> 'type' = :kind)
           ORDER BY f.id DESC LIMIT :limit`,
        )
        .all({
          userId: request.userId,
          before: Number(loadMoreKey) || Number.MAX_SAFE_INTEGER,
          kind: type ? messageTypesByFavoriteType[type] : null,
          limit: limit + 1,
        }) as FavoriteRow[];
      // The key must come from `favorite_id`, the column that the query compares and sorts by.
      const { items, ...page } = toPage(rows, limit, (last) => String(last.favorite_id));
      return { favorites: items.map(toFavorite), ...page };
    }),
  ];
};

/**
 * The routes above can use this constant because their handlers run only after the module has
 * loaded. `satisfies` makes a missing favorite type or an unknown message type a compile error.
 */
const messageTypesByFavoriteType = {
  TEXT: 'text',
  IMAGE: 'user_image',
  AUDIO: 'voice_message',
  TRANSFER: 'transfer',
} as const satisfies Record<FavoriteRecord['type'], ServerMessageContent['type']>;

const favoriteTypes = Object.keys(messageTypesByFavoriteType) as FavoriteRecord['type'][];

function toFavorite(row: FavoriteRow): FavoriteRecord {
  const content = JSON.parse(row.content) as ServerMessageContent;
  // Types outside the table fall back to TEXT. A message of type `gift` therefore becomes a TEXT
  // favorite without `textContent`, since `toFavoriteContent` returns an empty object for it.
  const type =
    favoriteTypes.find((kind) => messageTypesByFavoriteType[kind] === content.type) ?? 'TEXT';
  return {
    id: String(row.favorite_id),
    cid: row.cid,
    clientMessageId: row.client_message_id,
    clientMessageTs: row.client_message_ts,
    type,
    message: {
      type,
      senderType: row.sender_type,
      senderId: row.sender_id,
      ...toFavoriteContent(content),
    },
  };
}

const favoriteStatusByTransferStatus = {
  pending: 'PENDING',
  received: 'ACCEPTED',
  rejected: 'REJECTED',
} as const;

function toFavoriteContent(content: ServerMessageContent): Partial<FavoriteRecord['message']> {
  switch (content.type) {
    case 'text':
      return { textContent: { text: content.content } };
    case 'user_image':
      return { mediaContent: { url: content.qiniuUrl, description: content.completion } };
    case 'voice_message':
      return {
        mediaContent: {
          url: content.remoteUrl,
          description: content.content,
          duration: content.duration,
        },
      };
    case 'transfer':
      // The status must follow the spread to replace the stored one: `received` goes out as
      // `ACCEPTED`.
      return {
        transferContent: {
          ...content,
          status: favoriteStatusByTransferStatus[content.status],
        },
      };
    default:
      return {};
  }
}
