import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Circle, Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { Button } from '@/ui/kit/Button';
import { Navbar } from '@/ui/kit/Navbar';
import { rgbToHex, useTheme } from '@/ui/theme';

function AddIcon() {
  const { colors } = useTheme();
  return (
    <Icon width={24} view={[24, 24]}>
      <Circle cx={12} cy={12} r={9} stroke={rgbToHex(colors.textMuted)} strokeWidth={1.6} />
      <Path
        d="M12 8v8M8 12h8"
        stroke={rgbToHex(colors.textMuted)}
        strokeWidth={1.6}
        strokeLinecap="round"
      />
    </Icon>
  );
}

interface MessagesHeaderProps {
  isMenuOpen: boolean;
  /** Whether to show a red dot on the button. True until the user has opened the menu once. */
  hasRedDot: boolean;
  onPressAdd: () => void;
}

export function MessagesHeader({ isMenuOpen, hasRedDot, onPressAdd }: MessagesHeaderProps) {
  const { t } = useTranslation();
  return (
    <Navbar
      title={t('消息')}
      titleAlign="left"
      showBack={false}
      right={
        <Button
          accessibilityLabel={t('添加联系人')}
          aria-expanded={isMenuOpen}
          className="-mr-2.5 h-11 w-11 rounded-full"
          onPress={onPressAdd}
        >
          <AddIcon />
          {hasRedDot ? (
            <View className="absolute right-2.5 top-2.5 h-2 w-2 rounded-full bg-danger" />
          ) : null}
        </Button>
      }
    />
  );
}
