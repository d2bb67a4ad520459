/*
 * Renders the title bar, a row of filter tabs and the list below them, and leaves the requests,
 * the paging and the chosen filter to `useBalanceHistory`. A press on a tab calls `changeFilter`;
 * the hook then returns the list of the new filter, and `renderBills` picks what to show for it.
 * The tabs are outside `renderBills`, so the user can switch to another filter while a list is
 * loading or after it has failed.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { formatTime } from '@/core/i18n/formatTime';
import { Button, EmptyState, ErrorState, LoadingState, Navbar, ThemedText } from '@/ui/kit';
import { NoNotificationsIllustration } from '@/ui/illustrations';
import { FilterTab } from './FilterTab';
import { TransactionItem } from './TransactionItem';
import { FilterType, useBalanceHistory } from './useBalanceHistory';

const formatDateTime = (time: Date) => formatTime(time, 'YYYY.MM.DD HH:mm');

/**
 * The screen with the history of the user's Pirra (the app's currency). Lists what the user has
 * received and spent.
 */
export function Bill() {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { bills, isLoading, hasFailed, hasMore, filter, changeFilter, loadMore, retry } =
    useBalanceHistory();

  // The check for an empty list must come last. `bills` is also empty while the first page is
  // loading and after it has failed, so an earlier check would tell the user that there are no
  // records before the server has answered.
  const renderBills = () => {
    if (isLoading) return <LoadingState />;
    if (hasFailed) return <ErrorState title={t('加载账单失败')} onRetry={retry} />;
    if (bills.length === 0) {
      return (
        <EmptyState pic={<NoNotificationsIllustration />} title={t('暂无记录')} hideDescription />
      );
    }
    // A row counts as the last one only when no page is left. With 20 loaded bills and more to
    // come, the row at index 19 keeps its margin, which separates it from the button.
    return (
      <>
        {bills.map((bill, index) => (
          <TransactionItem
            key={bill.id}
            bill={bill}
            isLast={!hasMore && index === bills.length - 1}
            formatDateTime={formatDateTime}
          />
        ))}
        {hasMore ? (
          <Button
            text={t('加载更多')}
            className="min-h-11 self-center rounded-full px-6"
            textClassName="text-[14px] text-text/70"
            onPress={loadMore}
          />
        ) : (
          <ThemedText type="sm" className="pt-4 text-center text-text/70">
            {t('没有更多了')}
          </ThemedText>
        )}
      </>
    );
  };

  // `as const` keeps each entry a pair of a filter and a label. Without it, `type` would be
  // widened, and `changeFilter` would not accept it.
  const tabs = [
    [FilterType.Total, t('全部')],
    [FilterType.Outcome, t('支出')],
    [FilterType.Income, t('收入')],
  ] as const;

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('Pirra账单')} />
      <ScrollView
        horizontal
        role="tablist"
        showsHorizontalScrollIndicator={false}
        className="grow-0"
        contentContainerClassName="gap-2 px-4 pb-3 pt-1"
      >
        {tabs.map(([type, label]) => (
          <FilterTab
            key={type}
            label={label}
            active={filter === type}
            onPress={() => changeFilter(type)}
          />
        ))}
      </ScrollView>
      <ScrollView
        className="flex-1"
        showsVerticalScrollIndicator={false}
        contentContainerClassName="grow px-4"
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      >
        {renderBills()}
      </ScrollView>
    </View>
  );
}
