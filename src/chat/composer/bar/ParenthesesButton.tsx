import { useTranslation } from 'react-i18next';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { rgbToHex, useTheme } from '@/ui/theme';
import { BarButton } from './BarButton';

function Parentheses() {
  const { colors } = useTheme();
  return (
    <Icon width={20} view={[20, 20]}>
      <Path
        d="M7 4.6C4.9 7.6 4.9 12.4 7 15.4M13 4.6c2.1 3 2.1 7.8 0 10.8"
        stroke={rgbToHex(colors.textMuted)}
        strokeWidth={1.6}
        strokeLinecap="round"
      />
    </Icon>
  );
}

/** Writes the marks between which the user tells what they do. */
export function ParenthesesButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return <BarButton label={t('括号')} icon={Parentheses} className="w-10" onPress={onPress} />;
}
