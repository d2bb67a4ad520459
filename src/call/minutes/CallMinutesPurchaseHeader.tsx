import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

interface CallMinutesPurchaseHeaderProps {
  /**
   * How many free call minutes the user gets per day. 0 for users without free minutes, and until
   * the number is loaded.
   */
  freeMinutes: number;
  onClose: () => void;
}

/**
 * The top of the sheet that sells call minutes. Explains that no minutes are left, and contains the
 * button that closes the sheet.
 */
export function CallMinutesPurchaseHeader({
  freeMinutes,
  onClose,
}: CallMinutesPurchaseHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View className="w-full pb-5 pt-2">
      <ThemedText type="title" role="heading" className="px-9 text-center">
        {t('时长充值')}
      </ThemedText>
      <ThemedText type="md" className="mt-1.5 px-8 text-center text-text-muted">
        {freeMinutes > 0
          ? t('通话时长已用尽，每日免费通话{{count}}分钟', { count: freeMinutes })
          : t('语音通话额度已用尽')}
      </ThemedText>
      <Button
        accessibilityLabel={t('关闭')}
        className="absolute right-0 top-0 h-11 w-11 rounded-full"
        onPress={onClose}
      >
        <TopicModalCloseIcon color={rgbToHex(colors.textMuted)} />
      </Button>
    </View>
  );
}
