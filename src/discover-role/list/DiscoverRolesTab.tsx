import { useAtomValue } from 'jotai';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, View } from 'react-native';
import { toBackendLanguageTag } from '@/core/i18n';
import { contactsAtom } from '@/core/state';
import { CREATOR_CATEGORY_POPULAR, useCreatorBots } from '@/roles/creators';
import { ListEnd, ListStandIn, Navbar, TagTabs } from '@/ui/kit';
import { findLinkedContact } from '../add/findLinkedContact';
import { RoleCard } from './RoleCard';
import { useChatWithBot } from './useChatWithBot';

/** The roles that creators have published, for everybody to chat with. */
export function DiscoverRolesTab() {
  const { t, i18n } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const { chat, isAdding } = useChatWithBot();
  const [popular, original] = [t('热门推荐'), t('创作者原创')];
  const [chosenTag, setChosenTag] = useState(popular);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const roles = useCreatorBots({
    languageCode: toBackendLanguageTag(i18n.language),
    categoryCodes: chosenTag === original ? [] : [CREATOR_CATEGORY_POPULAR],
  });

  const refresh = async () => {
    setIsRefreshing(true);
    await roles.refetch();
    setIsRefreshing(false);
  };

  return (
    <View className="flex-1 bg-background">
      <Navbar title={t('角色广场')} titleAlign="left" showBack={false} />
      <TagTabs
        tags={[popular, original]}
        activeTag={chosenTag === original ? original : popular}
        onChange={setChosenTag}
        itemClassName="rounded-full bg-surface px-4 py-2"
        textClassName="text-text/75"
      />
      <FlatList
        data={roles.list}
        keyExtractor={({ id }, index) => id ?? String(index)}
        renderItem={({ item }) => (
          <RoleCard
            bot={item}
            isAdded={!!findLinkedContact(contacts, item)}
            disabled={isAdding}
            onChat={() => void chat(item)}
          />
        )}
        contentContainerClassName="grow gap-3 px-4 pb-4"
        refreshing={isRefreshing}
        onRefresh={() => void refresh()}
        onEndReachedThreshold={0.4}
        onEndReached={() => {
          if (roles.hasNextPage && !roles.isFetchingNextPage) void roles.fetchNextPage();
        }}
        ListEmptyComponent={
          <ListStandIn
            isLoading={roles.isLoading}
            isError={roles.isError}
            isOffline={roles.isPaused}
            onRetry={() => void roles.refetch()}
          />
        }
        ListFooterComponent={
          roles.list.length > 0 ? (
            <ListEnd isLoading={roles.isFetchingNextPage} hasMore={roles.hasNextPage} />
          ) : null
        }
      />
    </View>
  );
}
