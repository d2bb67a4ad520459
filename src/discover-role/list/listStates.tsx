import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button, EmptyState, ThemedActivityIndicator } from '@/ui/kit';

interface ListStandInProps {
  isLoading: boolean;
  isError: boolean;
  onRetry: () => void;
}

/** What stands in the place of a list that has nothing to show. */
export function ListStandIn({ isLoading, isError, onRetry }: ListStandInProps) {
  const { t } = useTranslation();
  if (isLoading) {
    return (
      <View className="flex-1 items-center justify-center gap-3">
        <ThemedActivityIndicator size="large" />
        <Text className="text-[14px] text-text-muted">{t('加载中...')}</Text>
      </View>
    );
  }
  if (!isError) return <EmptyState />;
  return (
    <View className="flex-1 items-center justify-center">
      <View>
        <EmptyState title={t('网络错误')} hideDescription />
      </View>
      <Button
        text={t('重试')}
        className="mt-3 min-h-11 px-6"
        textClassName="text-[15px] text-primary"
        onPress={onRetry}
      />
    </View>
  );
}

/** What follows the last card. */
export function ListEnd({ isLoading, hasMore }: { isLoading: boolean; hasMore: boolean }) {
  const { t } = useTranslation();
  if (isLoading) return <ThemedActivityIndicator size="small" className="py-4" />;
  return hasMore ? null : (
    <Text className="py-4 text-center text-[12px] text-text-muted">{t('没有更多了')}</Text>
  );
}
