import { router } from 'expo-router';
import { accountAtom, store, useAtomValue } from '@/core/state';
import { useRouteParams } from '@/core/routes';
import type { FavoriteItem } from '@/model';

/** An address stays in the browser's history, so what was said does not travel in it. */
const openedFavoriteAtom = accountAtom<FavoriteItem | null>(null);

export function openFavorite(item: FavoriteItem): void {
  store.set(openedFavoriteAtom, item);
  router.push({ pathname: '/more/favorite-detail', params: { id: item.id } });
}

/** The favorite that the screen is about. After a reload it is no longer known. */
export function useOpenedFavorite(): FavoriteItem | undefined {
  const { id } = useRouteParams<{ id: string }>();
  const opened = useAtomValue(openedFavoriteAtom);
  return opened && opened.id === id ? opened : undefined;
}
