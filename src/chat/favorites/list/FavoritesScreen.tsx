import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { ConfirmDialog, Navbar } from '@/ui/kit';
import { FavoritesDotBackground } from '../backgrounds/FavoritesDotBackground';
import { openFavorite } from '../detail/openFavorite';
import { createSingleOpenRowController } from './createSingleOpenRowController';
import { FavoriteFilters } from './FavoriteFilters';
import { FavoritesList } from './FavoritesList';
import { FILTER_TABS, type FavoriteFilterKey } from './filterTabs';
import { useFavorites } from './useFavorites';
import { useUnfavorite } from './useUnfavorite';

/** The screen with the user's favourites: messages that the user has saved. */
export function FavoritesScreen() {
  const { t } = useTranslation();
  const [filter, setFilter] = useState<FavoriteFilterKey>('all');
  const [isScrolled, setIsScrolled] = useState(false);
  const [openRowController] = useState(createSingleOpenRowController);
  const messageType = FILTER_TABS.find(({ key }) => key === filter)?.type;
  const favorites = useFavorites(messageType);
  const { isAsking, ask, cancel, confirm } = useUnfavorite();
  const open = useCallback(
    (item: FavoriteItem) => {
      openRowController.closeAll();
      openFavorite(item);
    },
    [openRowController],
  );

  return (
    <View className="flex-1">
      <FavoritesDotBackground />
      <FavoritesList
        key={filter}
        favorites={favorites}
        openRowController={openRowController}
        onScrolled={setIsScrolled}
        onOpen={open}
        onUnfavorite={ask}
      />
      <View
        className={cn(
          'absolute inset-x-0 top-0 border-b',
          isScrolled ? 'border-text/10 bg-surface' : 'border-transparent',
        )}
      >
        <Navbar transparent title={t('收藏')} className="pb-0" />
        <FavoriteFilters
          active={filter}
          onChange={(key) => {
            setFilter(key);
            setIsScrolled(false);
          }}
        />
      </View>
      <ConfirmDialog
        show={isAsking}
        title={t('是否取消收藏？')}
        message={t('取消收藏后内容将从收藏列表中移除')}
        confirmText={t('取消收藏')}
        onConfirm={confirm}
        onClose={cancel}
      />
    </View>
  );
}
