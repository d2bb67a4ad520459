import { useTranslation } from 'react-i18next';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { Button } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

/** A button that opens the page in a new tab, because some pages cannot be shown in a frame. */
export function BrowserOnlyOpenInNewTabButton({ url }: { url: string }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <Button
      accessibilityRole="link"
      accessibilityLabel={t('在新标签页中打开')}
      className="-mr-2 h-11 w-11 rounded-full"
      onPress={() => window.open(url, '_blank', 'noopener')}
    >
      <Icon width={24} view={[24, 24]}>
        <Path
          d="M13.5 5H19V10.5M19 5L11.5 12.5M10 6.5H7A2 2 0 0 0 5 8.5V17A2 2 0 0 0 7 19H15.5A2 2 0 0 0 17.5 17V14"
          stroke={rgbToHex(colors.textMuted)}
          strokeWidth={1.7}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Icon>
    </Button>
  );
}
