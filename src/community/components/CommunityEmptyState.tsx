import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/kit';
import { ErrorIllustration, NoPostsIllustration } from '@/ui/illustrations';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { CommunityEmptyGuideArrow } from './CommunityEmptyGuideArrow';
import { useCommunityHeaderHeight } from './useCommunityHeaderHeight';

/** The distance between the top of the screen and the image, in points. */
const CONTENT_TOP_OFFSET = 255;
/** The images are 1.2 times as wide as they are high, so this height makes them 100 points wide. */
const IMAGE_HEIGHT = 100 / 1.2;

interface CommunityEmptyStateProps {
  error?: boolean;
  onRetry?: () => void;
  onRefresh?: () => void;
  refreshing?: boolean;
}

const PillButton = (button: { text: string; disabled?: boolean; onPress: () => void }) => (
  <Button
    accessibilityLabel={button.text}
    className="mt-5 min-h-11 rounded-full bg-text px-7 disabled:opacity-50"
    textClassName="text-[15px] font-semibold leading-5 text-surface"
    {...button}
  />
);

/** Shown instead of the list if there are no posts, or if loading the posts has failed. */
export function CommunityEmptyState({
  error = false,
  onRetry,
  onRefresh,
  refreshing,
}: CommunityEmptyStateProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const top = Math.max(0, CONTENT_TOP_OFFSET - useCommunityHeaderHeight());
  return (
    <View className="flex-1 items-center bg-surface dark:bg-black">
      {error ? null : (
        <View pointerEvents="none" className="absolute right-[78px] top-1">
          <CommunityEmptyGuideArrow color={rgbToRgba(colors.textMuted, 0.8)} />
        </View>
      )}
      <View className="w-[243px] items-center" style={{ marginTop: top }}>
        <View className="h-[100px] w-[100px] items-center justify-center">
          {error ? (
            <ErrorIllustration height={IMAGE_HEIGHT} />
          ) : (
            <NoPostsIllustration height={IMAGE_HEIGHT} />
          )}
        </View>
        <Text className="mt-3 text-center text-[14px] leading-[22px] text-text/70">
          {error
            ? t('好像出了点问题！\n再试一次，看看大家都在聊些什么吧！')
            : t('这里还没有动态\n产生一批动态，开始逛逛这个社群吧！')}
        </Text>
        {error && onRetry ? <PillButton text={t('再试一次')} onPress={onRetry} /> : null}
        {!error && onRefresh ? (
          <PillButton text={t('刷新')} disabled={refreshing} onPress={onRefresh} />
        ) : null}
      </View>
    </View>
  );
}
