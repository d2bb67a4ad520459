import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ThemedText } from '@/ui/kit/ThemedText';

/** Shown if the phone app was built without the URL of its server. */
export function MissingServerUrlNotice() {
  const { t } = useTranslation();
  return (
    <View className="flex-1 items-center justify-center gap-3 bg-background px-8">
      <ThemedText type="subtitle" role="heading" className="text-center">
        {t('这个应用没有服务器地址')}
      </ThemedText>
      <ThemedText type="md" className="text-center text-text/70">
        {t('请设置 EXPO_PUBLIC_API_URL 后重新构建')}
      </ThemedText>
    </View>
  );
}
