import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ThemedActivityIndicator } from '../shared/ThemedActivityIndicator';
import { ThemedText } from '../ThemedText';

/** Holds the place of what is on its way. */
export function LoadingState() {
  const { t } = useTranslation();
  return (
    <View className="min-h-[120px] flex-1 items-center justify-center gap-3">
      <ThemedActivityIndicator size="large" />
      <ThemedText type="md" className="text-text/70">
        {t('加载中...')}
      </ThemedText>
    </View>
  );
}
