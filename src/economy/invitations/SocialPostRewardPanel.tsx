import { useQuery } from '@tanstack/react-query';
import { useTranslation } from 'react-i18next';
import { Linking } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { normalizeLanguageTag } from '@/core/i18n';
import { getIncentiveActivity } from '@/core/remote-config';
import { toast } from '@/platform/toast';
import { BRIGHT_PINK_TEXT_CLASS, Button, PINK_TEXT_COLORS, ThemedText } from '@/ui/kit';
import { RichText } from '@/ui/rich-text';
import { useTheme } from '@/ui/theme';
import { chooseSocialPostRewardTexts } from './chooseSocialPostRewardTexts';
import { RewardPanel } from './RewardPanel';

/** Offers Pirra (the app's currency) to users who publish posts about the app. */
export function SocialPostRewardPanel() {
  const { t, i18n } = useTranslation();
  const { colorScheme } = useTheme();
  const { data } = useQuery({ queryKey: ['incentiveActivity'], queryFn: getIncentiveActivity });
  const activity = chooseSocialPostRewardTexts(
    data,
    normalizeLanguageTag(i18n.language),
    PINK_TEXT_COLORS[colorScheme],
  );

  return (
    <RewardPanel>
      <ThemedText role="heading" className="font-semibold">
        {activity.title}
      </ThemedText>
      <RichText content={activity.content} themeTextType="sm" className="mt-1.5 text-text/70" />
      {activity.btnText ? (
        <Button
          text={activity.btnText}
          accessibilityRole="link"
          className="mt-3.5 min-h-11 w-full rounded-full border border-primary px-4"
          textClassName={cn('text-[14px] font-bold leading-5', BRIGHT_PINK_TEXT_CLASS)}
          onPress={() => {
            sensorTrack.click('earn_pirra_rule_click', {
              content_info: { content: activity.trackId },
            });
            Linking.openURL(activity.btnLink).catch(() => toast.error(t('打开链接失败')));
          }}
        />
      ) : null}
    </RewardPanel>
  );
}
