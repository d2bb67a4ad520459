import { router } from 'expo-router';
import { atomStore, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import type { FavoriteItem } from '@/model';

/**
 * The favourite on the detail screen. Not passed in the URL, because browsers keep URLs in their
 * history.
 */
const openedFavoriteAtom = createAtomResetOnSignOut<FavoriteItem | null>(null);

export function openFavorite(item: FavoriteItem): void {
  atomStore.set(openedFavoriteAtom, item);
  router.push({ pathname: '/more/favorite-detail', params: { id: item.id } });
}

/**
 * Returns the favourite that `openFavorite` has opened, if it has this id. Undefined after a page
 * reload in a browser, because the favourite is only kept in memory.
 */
export function useOpenedFavorite(id: string | undefined): FavoriteItem | undefined {
  const opened = useAtomValue(openedFavoriteAtom);
  return opened && opened.id === id ? opened : undefined;
}
