import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ThemedActivityIndicator } from '@/ui/kit';

/** Where posts would stand: that they are on their way, or why there are none. */
export function PostsStandIn({ note, isLoading }: { note: string; isLoading?: boolean }) {
  const { t } = useTranslation();
  return (
    <View className="min-h-72 flex-1 items-center justify-center px-8">
      {isLoading ? (
        <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
      ) : (
        <Text className="text-center text-[15px] leading-[22px] text-text/70">{note}</Text>
      )}
    </View>
  );
}
