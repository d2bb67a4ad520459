import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, type ListRenderItemInfo } from 'react-native';
import { toBackendLanguageTag } from '@/core/i18n';
import type { BotRecord } from '@/roles';
import { CREATOR_CATEGORY_POPULAR, useCreatorBots } from '@/roles/creators';
import { EmptyState, ErrorState, LoadingState, TagTabs } from '@/ui/kit';
import { NoChatsIllustration } from '@/ui/illustrations/NoChatsIllustration';
import { RoleListEnd } from './RoleListEnd';
import { openRolePage } from './openRolePage';
import { RoleCard } from './RoleCard';

const POPULAR_CATEGORY_FILTER = [CREATOR_CATEGORY_POPULAR];

const TABS = ['popular', 'all'] as const;
type Tab = (typeof TABS)[number];

const getRoleKey = ({ id }: BotRecord, index: number) => id ?? String(index);
const renderRoleCard = ({ item }: ListRenderItemInfo<BotRecord>) => (
  <RoleCard bot={item} onPress={openRolePage} />
);

/** Lists the published roles whose language is the language of the app. */
export function RoleList() {
  const { t, i18n } = useTranslation();
  const labels: Record<Tab, string> = { popular: t('热门推荐'), all: t('创作者原创') };
  const [tab, setTab] = useState<Tab>('popular');
  /** The tab whose list the user has pulled down to refresh it. */
  const [refreshingTab, setRefreshingTab] = useState<Tab>();
  const list = useRef<FlatList<BotRecord>>(null);

  const languageCode = toBackendLanguageTag(i18n.language);
  const popular = useCreatorBots({ languageCode, categoryCodes: POPULAR_CATEGORY_FILTER });
  // Load the list of all roles in advance, after the popular roles, so that its tab opens without a
  // delay.
  const all = useCreatorBots({ languageCode, enabled: tab === 'all' || popular.isSuccess });
  const roles = tab === 'all' ? all : popular;

  const changeTab = (newTab: Tab) => {
    setTab(newTab);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };
  const refresh = async () => {
    setRefreshingTab(tab);
    try {
      await roles.refetch();
    } finally {
      setRefreshingTab((current) => (current === tab ? undefined : current));
    }
  };

  return (
    <>
      <TagTabs
        tags={TABS.map((name) => labels[name])}
        activeTag={labels[tab]}
        onChange={(label) => changeTab(TABS.find((name) => labels[name] === label) ?? tab)}
        itemClassName="rounded-full bg-surface px-4 py-2"
        textClassName="text-text/75"
      />
      <FlatList
        // Mount a new list when the first roles arrive. In browsers, a list that was empty at first
        // renders further rows with a delay.
        key={roles.list.length > 0 ? 'roles' : 'none'}
        ref={list}
        className="flex-1"
        contentContainerClassName="grow pb-1"
        data={roles.list}
        keyExtractor={getRoleKey}
        renderItem={renderRoleCard}
        initialNumToRender={6}
        windowSize={7}
        refreshing={refreshingTab === tab}
        onRefresh={() => void refresh()}
        onEndReachedThreshold={0.4}
        onEndReached={() => void roles.loadMore()}
        ListEmptyComponent={
          <RoleListPlaceholder
            isLoading={roles.isLoading}
            isError={roles.isError}
            onRetry={() => void roles.refetch()}
          />
        }
        ListFooterComponent={
          roles.list.length > 0 ? (
            <RoleListEnd
              isLoading={roles.isFetchingNextPage}
              hasFailed={roles.isFetchNextPageError}
              hasMore={roles.hasNextPage}
              onRetry={() => void roles.fetchNextPage()}
            />
          ) : null
        }
      />
    </>
  );
}

interface RoleListPlaceholderProps {
  isLoading: boolean;
  isError: boolean;
  onRetry: () => void;
}

function RoleListPlaceholder({ isLoading, isError, onRetry }: RoleListPlaceholderProps) {
  const { t } = useTranslation();
  if (isLoading) return <LoadingState />;
  if (isError) return <ErrorState title={t('网络错误')} onRetry={onRetry} />;
  return <EmptyState pic={<NoChatsIllustration />} />;
}
