import { getSessionSignal } from '@/core/events';
import { favoritesAtom, store } from '@/core/state';
import type { FavoriteItem, ServerMessageContent } from '@/model';
import { noteChanges } from '../messages/recentChanges';
import type { ServerMessage } from '../sync/backendMessage';
import { favoriteMessage, unfavoriteMessage } from './favoritesApi';

/* The favorite marks that are known here, one for each message. */

const MAX_LENGTH = 5000;

const findFavorite = (messageId: string): FavoriteItem | undefined =>
  store.get(favoritesAtom).find((item) => item.messageId === messageId);

export const isFavorited = (messageId: string): boolean => findFavorite(messageId) !== undefined;

export const removeFavoriteByMessageId = (messageId: string): void =>
  store.set(favoritesAtom, (items) => items.filter((item) => item.messageId !== messageId));

export interface FavoriteToggled {
  success: boolean;
  isFavorited: boolean;
  reason?: 'too_long';
}

/** Adds or removes the mark, on the server first. It fails when the server does. */
export async function toggleFavoriteAsync(
  item: Omit<FavoriteItem, 'id'> & { id?: string },
): Promise<FavoriteToggled> {
  const { messageId, cid } = item;
  const signal = getSessionSignal();
  const known = findFavorite(messageId);
  if (known) {
    if (known.cid) await unfavoriteMessage(known.cid, messageId);
    noteChanges([messageId]);
    removeFavoriteByMessageId(messageId);
    return { success: true, isFavorited: false };
  }
  if (item.content.length > MAX_LENGTH) {
    return { success: false, isFavorited: false, reason: 'too_long' };
  }
  if (cid) await favoriteMessage(cid, messageId);
  // The next account must not find the mark.
  if (signal.aborted) return { success: true, isFavorited: true };
  // A page that is under way still has the message as it was.
  noteChanges([messageId]);
  const added: FavoriteItem = { ...item, id: item.id || messageId };
  store.set(favoritesAtom, (items) => [
    added,
    ...items.filter((other) => other.messageId !== messageId),
  ]);
  return { success: true, isFavorited: true };
}

/** Takes over the marks of a page of server messages. */
export function syncServerMessageFavorites(messages: ServerMessage[], cid: string): void {
  const marked = messages.filter((message) => typeof message.isFavorited === 'boolean');
  if (!marked.length) return;
  const ids = new Set(marked.map(({ clientMessageId }) => clientMessageId));
  const favorites = marked.filter((message) => message.isFavorited);
  store.set(favoritesAtom, (items) => [
    ...favorites.map((message) => toFavorite(message, cid)),
    ...items.filter(({ messageId }) => !ids.has(messageId)),
  ]);
}

const toFavorite = (message: ServerMessage, cid: string): FavoriteItem => ({
  id: message.messageId || message.clientMessageId,
  messageId: message.clientMessageId,
  createdAt: message.clientMessageTs,
  role: message.senderType === 'USER' ? 'user' : 'assistant',
  senderId: message.senderId,
  senderType: message.senderType,
  cid,
  ...readContent(message.content, message.senderType === 'USER'),
});

function readContent(
  content: ServerMessageContent,
  isUser: boolean,
): Pick<FavoriteItem, 'type' | 'content'> {
  const text = JSON.stringify(content);
  switch (content.type) {
    case 'text':
      return { type: 'text', content: content.content };
    case 'user_image':
      return { type: isUser ? 'user_image' : 'ai_image', content: text };
    case 'voice_message':
      return { type: isUser ? 'user_voice' : 'voice_message', content: text };
    default:
      return { type: content.type, content: text };
  }
}
