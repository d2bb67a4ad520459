import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ThemedActivityIndicator } from '../shared/ThemedActivityIndicator';
import { ThemedText } from '../ThemedText';

export function LoadingState() {
  const { t } = useTranslation();
  return (
    <View className="min-h-[120px] flex-1 items-center justify-center">
      <View className="items-center">
        <ThemedActivityIndicator size="large" />
        {/*
         * The text has an absolute position, so that the spinner stays in the same place as on the
         * previous loading screen.
         */}
        <ThemedText type="md" className="absolute top-full w-60 pt-3 text-center text-text/70">
          {t('加载中...')}
        </ThemedText>
      </View>
    </View>
  );
}
