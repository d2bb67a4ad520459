import { getSessionSignal } from '@/core/events';
import { favoritesAtom, store } from '@/core/state';
import type { FavoriteItem, ServerMessageContent } from '@/model';
import { recordMessageChanges } from '../messages/recentChanges';
import type { ServerMessage } from '../sync/serverTypes';
import { favoriteMessage, unfavoriteMessage } from './favoritesApi';

/* The favourite messages that are known on this device, with one item for each message. */

const MAX_TEXT_LENGTH = 5000;

const findFavorite = (messageId: string): FavoriteItem | undefined =>
  store.get(favoritesAtom).find((item) => item.messageId === messageId);

export const isFavorited = (messageId: string): boolean => findFavorite(messageId) !== undefined;

export const removeFavoriteByMessageId = (messageId: string): void =>
  store.set(favoritesAtom, (items) => items.filter((item) => item.messageId !== messageId));

export interface ToggleFavoriteResult {
  success: boolean;
  isFavorited: boolean;
  reason?: 'too_long';
}

/** Adds or removes a favourite, on the server first. Rejects if the request fails. */
export async function toggleFavoriteAsync(
  item: Omit<FavoriteItem, 'id'> & { id?: string },
): Promise<ToggleFavoriteResult> {
  const { messageId, cid } = item;
  const signal = getSessionSignal();
  const favorite = findFavorite(messageId);
  if (favorite) {
    if (favorite.cid) await unfavoriteMessage(favorite.cid, messageId);
    recordMessageChanges([messageId]);
    removeFavoriteByMessageId(messageId);
    return { success: true, isFavorited: false };
  }
  if (item.content.length > MAX_TEXT_LENGTH) {
    return { success: false, isFavorited: false, reason: 'too_long' };
  }
  if (cid) await favoriteMessage(cid, messageId);
  // If the user has signed out in the meantime, do not show the favourite to the next user.
  if (signal.aborted) return { success: true, isFavorited: true };
  // Record the change, so that a page of server messages that is being loaded does not overwrite it
  // with the old state.
  recordMessageChanges([messageId]);
  const added: FavoriteItem = { ...item, id: item.id || messageId };
  store.set(favoritesAtom, (items) => [
    added,
    ...items.filter((other) => other.messageId !== messageId),
  ]);
  return { success: true, isFavorited: true };
}

/** Updates the favourites from a page of server messages. */
export function syncServerMessageFavorites(messages: ServerMessage[], cid: string): void {
  const flagged = messages.filter((message) => typeof message.isFavorited === 'boolean');
  if (flagged.length === 0) return;
  const ids = new Set(flagged.map(({ clientMessageId }) => clientMessageId));
  const favorites = flagged.filter((message) => message.isFavorited);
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
  ...convertContent(message.content, message.senderType === 'USER'),
});

function convertContent(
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
