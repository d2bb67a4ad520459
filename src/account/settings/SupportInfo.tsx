import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Path } from 'react-native-svg';
import { APP_CONFIG } from '@/core/app';
import { useProfile } from '@/core/profile';
import { copyText } from '@/platform/clipboard';
import { toast } from '@/platform/toast';
import { Icon } from '@/ui/icons/Icon';
import { Button } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';

const TEXT_CLASS = 'text-[12px] leading-5 text-text/70';

function CopyIcon() {
  const { colors } = useTheme();
  return (
    <Icon width={14} view={[24, 24]}>
      <Path
        d="M9.5 8.5h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2h-8a2 2 0 0 1-2-2v-8a2 2 0 0 1 2-2zM4.8 15.5a2 2 0 0 1-.8-1.6V6a2.5 2.5 0 0 1 2.5-2.5h7.4c.7 0 1.2.3 1.6.8"
        stroke={rgbToRgba(colors.text, 0.7)}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Icon>
  );
}

/** Information for support requests: the user's id, which can be copied, and the app's version. */
export function SupportInfo() {
  const { t } = useTranslation();
  const { id } = useProfile().profile;
  const copyId = () =>
    copyText(id).then(
      () => toast.success(t('ID已复制到剪贴板')),
      // Copying can fail, because browsers allow access to the clipboard only on secure pages.
      () => toast.error(t('复制失败')),
    );

  return (
    <View className="items-center">
      <Button className="min-h-11 max-w-full gap-1.5" onPress={() => void copyId()}>
        <Text numberOfLines={1} className={`shrink ${TEXT_CLASS}`}>
          {t('ID: {{id}}', { id })}
        </Text>
        <CopyIcon />
      </Button>
      <Text className={`-mt-2 ${TEXT_CLASS}`}>{`ombrin v${APP_CONFIG.version}`}</Text>
    </View>
  );
}
