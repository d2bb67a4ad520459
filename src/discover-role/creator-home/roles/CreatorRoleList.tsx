import { useMemo, type ReactElement } from 'react';
import { FlatList, View } from 'react-native';
import { ListFooter } from '@/ui/kit';
import type { CreatorHomeRole } from '../data/homeRoles';
import { CreatorRoleCard } from './CreatorRoleCard';
import { useLoadMoreAfterScroll } from './useLoadMoreAfterScroll';

interface CreatorRoleListProps {
  roles: CreatorHomeRole[];
  creatorId: string;
  creatorName?: string;
  showReviewStatus?: boolean;
  isFetchingNextPage?: boolean;
  hasNextPage?: boolean;
  /** Called whenever the user scrolls near the end and more roles can be loaded. */
  onEndReached: () => void;
  ListHeaderComponent: ReactElement;
  ListEmptyComponent: ReactElement;
  onScroll: (offset: number) => void;
}

const groupInPairs = (roles: CreatorHomeRole[]): CreatorHomeRole[][] =>
  roles.flatMap((_, index) => (index % 2 === 0 ? [roles.slice(index, index + 2)] : []));

/** A creator's roles in two columns. */
export function CreatorRoleList({
  roles,
  creatorId,
  creatorName,
  showReviewStatus = false,
  isFetchingNextPage = false,
  hasNextPage = false,
  onEndReached,
  onScroll,
  ...parts
}: CreatorRoleListProps) {
  const rows = useMemo(() => groupInPairs(roles), [roles]);
  const scrollProps = useLoadMoreAfterScroll({
    canLoad: hasNextPage && !isFetchingNextPage,
    onLoadMore: onEndReached,
    onScroll,
  });

  return (
    <FlatList
      {...parts}
      {...scrollProps}
      // Without this class, browsers would keep the end of the list in view when rows are added,
      // and the list would load page after page.
      className="flex-1 web:[overflow-anchor:none]"
      contentContainerClassName="grow pb-8"
      showsVerticalScrollIndicator={false}
      data={rows}
      keyExtractor={(row) => row.map(({ id }) => id).join('-')}
      renderItem={({ item: row }) => (
        <View className="flex-row gap-3 px-4 pb-5">
          {row.map((role) => (
            <CreatorRoleCard
              key={role.id}
              role={role}
              creatorId={creatorId}
              creatorName={creatorName}
              showReviewStatus={showReviewStatus}
            />
          ))}
          {row.length === 1 ? <View className="flex-1" /> : null}
        </View>
      )}
      ListFooterComponent={
        roles.length > 0 ? (
          <ListFooter isLoading={isFetchingNextPage} hasMore={hasNextPage} />
        ) : null
      }
    />
  );
}
