import { sendInOrderPerRecord } from '@/core/events';
import { atomStore, favoritesAtom } from '@/core/state';
import type { FavoriteItem } from '@/model';
import { recordMessageChanges } from '../messages/recentChanges';
import type { FetchedBackendMessage } from '../sync/serverTypes';
import { convertMessageToFavorite } from './convertServerFavorite';
import { favoriteMessage, unfavoriteMessage } from './favoritesApi';

/*
 * The favourite messages that are known on this device, with one item for each message. Chats read
 * only which messages are favourites. The favourites screens show the server's list instead
 * (`getFavoritesByCurrentType`).
 */

/**
 * The maximum length of a favourite message, in characters. For images and other content, this
 * limits the length of the JSON text.
 */
const MAX_FAVORITE_LENGTH = 5000;

const findFavorite = (messageId: string): FavoriteItem | undefined =>
  atomStore.get(favoritesAtom).find((item) => item.messageId === messageId);

export const isFavorited = (messageId: string): boolean => findFavorite(messageId) !== undefined;

export const removeFavoriteByMessageId = (messageId: string): void =>
  atomStore.set(favoritesAtom, (items) => items.filter((item) => item.messageId !== messageId));

export type ToggleFavoriteResult =
  | { success: true; isFavorited: boolean }
  | { success: false; isFavorited: false; reason: 'too_long' };

type NewFavorite = Omit<FavoriteItem, 'id'> & { id?: string };

/**
 * Calls for the same message run one after another, so that a second press undoes the first.
 * Rejects if the request to the server fails. If `cid` is missing, the chat is not on the server,
 * so only this device changes.
 */
export const toggleFavoriteAsync = (item: NewFavorite): Promise<ToggleFavoriteResult> =>
  sendInOrderPerRecord(`favorite ${item.messageId}`, () => toggleFavorite(item));

async function toggleFavorite(item: NewFavorite): Promise<ToggleFavoriteResult> {
  const favorite = findFavorite(item.messageId);
  if (favorite) {
    await removeFavorite(favorite);
    return { success: true, isFavorited: false };
  }
  if (item.content.length > MAX_FAVORITE_LENGTH) {
    return { success: false, isFavorited: false, reason: 'too_long' };
  }
  await addFavorite({ ...item, id: item.id || item.messageId });
  return { success: true, isFavorited: true };
}

/*
 * If the user signs out during a request, the request rejects. So these functions never change the
 * next user's favourites.
 */

async function removeFavorite({ cid, messageId }: FavoriteItem): Promise<void> {
  if (cid) await unfavoriteMessage(cid, messageId);
  recordMessageChanges([messageId]);
  removeFavoriteByMessageId(messageId);
}

async function addFavorite(favorite: FavoriteItem): Promise<void> {
  const { cid, messageId } = favorite;
  if (cid) await favoriteMessage(cid, messageId);
  // Record the change. Otherwise, a page of server messages that is being loaded could overwrite
  // the change with the old state.
  recordMessageChanges([messageId]);
  atomStore.set(favoritesAtom, (items) => [
    favorite,
    ...items.filter((other) => other.messageId !== messageId),
  ]);
}

/**
 * Updates the favourites on this device from the flag `isFavorited` of the messages. Do not pass
 * messages that have changed on this device since the request, because their flags may be outdated.
 */
export function syncServerMessageFavorites(messages: FetchedBackendMessage[], cid: string): void {
  const flagged = messages.filter((message) => typeof message.isFavorited === 'boolean');
  if (flagged.length === 0) return;
  const ids = new Set(flagged.map(({ clientMessageId }) => clientMessageId));
  const favorites = flagged.filter((message) => message.isFavorited);
  atomStore.set(favoritesAtom, (items) => [
    ...favorites.map((message) => convertMessageToFavorite(message, cid)),
    ...items.filter(({ messageId }) => !ids.has(messageId)),
  ]);
}
