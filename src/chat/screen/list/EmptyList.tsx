import { View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedActivityIndicator } from '@/ui/kit';

/** What the device has is there before anybody could read that it is loading. */
const PATIENCE = FadeIn.delay(400);

/** The place of the messages when there are none, or none yet. */
export function EmptyList({ isLoading }: { isLoading: boolean }) {
  const { t } = useTranslation();
  return (
    <View className="flex-1 items-center justify-center">
      {isLoading ? (
        <Animated.View entering={PATIENCE}>
          <ThemedActivityIndicator
            size="small"
            variant="muted"
            accessibilityLabel={t('加载中...')}
          />
        </Animated.View>
      ) : null}
    </View>
  );
}
