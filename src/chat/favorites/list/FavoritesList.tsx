import { useCallback } from 'react';
import { FlatList, View, type ListRenderItemInfo } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { Button, EmptyState, ListFooter, ListPlaceholder } from '@/ui/kit';
import { NoFavoritesIllustration } from '@/ui/illustrations';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import type { SingleOpenRowController } from './createSingleOpenRowController';
import { HEADER_HEIGHT_ADDED_BY_FILTERS } from './FavoriteFilters';
import { FavoriteItemRow } from './FavoriteItemRow';
import type { useFavorites } from './useFavorites';

interface FavoritesListProps {
  favorites: ReturnType<typeof useFavorites>;
  openRowController: SingleOpenRowController;
  onScrolled: (isScrolled: boolean) => void;
  onOpen: (item: FavoriteItem) => void;
  onUnfavorite: (item: FavoriteItem) => void;
}

const getKey = ({ id }: FavoriteItem) => id;
const CardGap = () => <View className="h-4" />;

/**
 * The list of favourites. If there are none to show, contains a loading indicator, an error or a
 * hint.
 */
export function FavoritesList({
  favorites,
  openRowController,
  onScrolled,
  onOpen,
  onUnfavorite,
}: FavoritesListProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const titleBottom = useHeaderPosition().bottom;
  const headerHeight = titleBottom + HEADER_HEIGHT_ADDED_BY_FILTERS;
  const { items, isLoading, isError, hasMore, isLoadingMore, loadMore, reload } = favorites;
  const renderItem = useCallback(
    ({ item }: ListRenderItemInfo<FavoriteItem>) => (
      <FavoriteItemRow
        item={item}
        openRowController={openRowController}
        onOpen={onOpen}
        onUnfavorite={onUnfavorite}
      />
    ),
    [openRowController, onOpen, onUnfavorite],
  );

  if (items.length === 0) {
    return (
      // Show the loading indicator at the same position as in `LoadingScreen`, which is visible
      // first. Otherwise, the indicator would jump.
      <View className="flex-1" style={{ paddingTop: titleBottom }}>
        <ListPlaceholder
          isLoading={isLoading}
          isError={isError}
          onRetry={reload}
          empty={
            <EmptyState
              pic={<NoFavoritesIllustration />}
              title={t('暂无收藏内容')}
              description={t('快去收藏喜欢的内容吧！')}
            />
          }
        />
      </View>
    );
  }

  return (
    <FlatList
      className="flex-1"
      contentContainerStyle={{ paddingTop: headerHeight + 8, paddingBottom: bottom + 12 }}
      scrollIndicatorInsets={{ top: headerHeight }}
      data={items}
      keyExtractor={getKey}
      renderItem={renderItem}
      ItemSeparatorComponent={CardGap}
      initialNumToRender={6}
      windowSize={7}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => onScrolled(nativeEvent.contentOffset.y > 0)}
      onScrollBeginDrag={openRowController.closeAll}
      onEndReachedThreshold={0.5}
      onEndReached={loadMore}
      ListFooterComponent={
        hasMore && !isLoadingMore ? (
          // Scrolling to the end loads the next page. If the list is too short to scroll, the user
          // can press this button instead.
          <Button
            text={t('上拉加载更多')}
            className="min-h-11 self-center px-6"
            textClassName="text-[12px] leading-4 text-text/70"
            onPress={loadMore}
          />
        ) : (
          <ListFooter isLoading={isLoadingMore} />
        )
      }
    />
  );
}
