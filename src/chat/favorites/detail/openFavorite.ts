import { router } from 'expo-router';
import { accountAtom, store, useAtomValue } from '@/core/state';
import { useRouteParams } from '@/core/routes';
import type { FavoriteItem } from '@/model';

/** Passed in an atom and not in the address, because browsers keep addresses in their history. */
const openedFavoriteAtom = accountAtom<FavoriteItem | null>(null);

export function openFavorite(item: FavoriteItem): void {
  store.set(openedFavoriteAtom, item);
  router.push({ pathname: '/more/favorite-detail', params: { id: item.id } });
}

/** Returns the favorite that the screen shows. After a reload in the browser, it is undefined. */
export function useOpenedFavorite(): FavoriteItem | undefined {
  const { id } = useRouteParams<{ id: string }>();
  const opened = useAtomValue(openedFavoriteAtom);
  return opened && opened.id === id ? opened : undefined;
}
