import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { CommunityLoadingIndicator } from './CommunityLoadingIndicator';

/**
 * A notice above the list of posts, shown while new posts are being generated. The list can still
 * be scrolled.
 */
export function CommunityGenerationState() {
  const { t } = useTranslation();
  return (
    <View
      pointerEvents="none"
      aria-live="polite"
      className="absolute inset-0 z-20 items-center pt-[307px]"
    >
      <View
        className="w-[188px] items-center gap-3 rounded-3xl bg-surface p-5"
        style={{ boxShadow: '0 8px 28px #00000029' }}
      >
        <CommunityLoadingIndicator />
        <Text className="text-center text-[13px] leading-5 text-text/70">
          {t('社群更新中，离开后仍会继续，可稍后再看。')}
        </Text>
      </View>
    </View>
  );
}
