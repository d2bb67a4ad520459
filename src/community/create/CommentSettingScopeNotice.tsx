import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

/** Explains that the comment switch affects only this post, not the user's default setting. */
export function CommentSettingScopeNotice({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View
      aria-live="polite"
      className="absolute inset-x-5 top-[304px] flex-row items-center rounded-2xl bg-surface py-1.5 pl-4 dark:bg-surface-muted"
      style={{ boxShadow: '0 8px 28px #00000029' }}
    >
      <Text numberOfLines={2} className="shrink grow text-[13px] leading-[18px] text-text">
        {t('“开放自动产生留言”这项设置只会应用于这则动态，不会更改默认设置。')}
      </Text>
      <Button accessibilityLabel={t('关闭')} className="h-11 w-11" onPress={onClose}>
        <TopicModalCloseIcon width={20} height={20} color={rgbToHex(colors.textMuted)} />
      </Button>
    </View>
  );
}
