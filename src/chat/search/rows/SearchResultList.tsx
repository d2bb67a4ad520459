import type { ReactElement } from 'react';
import { FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedActivityIndicator } from '@/ui/kit';
import type { SearchResults } from '../data/SearchResultLoader';
import { ChatSearchEmptyState } from './ChatSearchEmptyState';

interface SearchResultListProps<Row> {
  rows: Row[];
  getKey: (row: Row) => string;
  renderRow: (row: Row, index: number) => ReactElement;
  pages: Pick<SearchResults, 'isLoading' | 'isLoadingMore' | 'cursor'> & {
    loadMore: () => Promise<void>;
  };
  emptyText: string;
}

/**
 * The list of search results. Loads the next page when the user scrolls to the end. If a page fails
 * to load, the loaded results are kept.
 */
export function SearchResultList<Row>({
  rows,
  getKey,
  renderRow,
  pages: { isLoading, isLoadingMore, cursor, loadMore },
  emptyText,
}: SearchResultListProps<Row>) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  if (isLoading) {
    return (
      <View className="flex-1 items-center justify-center">
        <ThemedActivityIndicator accessibilityLabel={t('加载中...')} />
      </View>
    );
  }
  // Keep the height of the footer constant. Each change would make the list call `onEndReached`
  // again, so a page that fails to load would be requested in an endless loop.
  const footer = cursor ? (
    <View className="h-14 items-center justify-center">
      {isLoadingMore ? (
        <ThemedActivityIndicator size="small" accessibilityLabel={t('加载中...')} />
      ) : null}
    </View>
  ) : null;
  return (
    <FlatList
      className="flex-1"
      contentContainerStyle={{ paddingBottom: bottom + 16 }}
      data={rows}
      keyExtractor={getKey}
      renderItem={({ item, index }) => renderRow(item, index)}
      windowSize={5}
      onEndReached={() => void loadMore()}
      onEndReachedThreshold={0.4}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
      ListEmptyComponent={<ChatSearchEmptyState message={emptyText} />}
      ListFooterComponent={footer}
    />
  );
}
