import type { RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { TextInput, View } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { ThemedText } from '@/ui/kit';
import { hideAndroidKeyboard } from '@/ui/kit/hideAndroidKeyboard';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';

const DECORATIVE_HEART_SVG_PATH =
  'M0 10C-5 5-10 1-10-4C-10-8-7-10-4-10C-2-10-1-9 0-7C1-9 2-10 4-10C7-10 10-8 10-4C10 1 5 5 0 10Z';

const BackgroundHearts = ({ color }: { color: string }) => (
  <View aria-hidden pointerEvents="none" className="absolute right-0 top-0">
    <Icon width={150} height={126} view={[150, 126]}>
      <Path d={DECORATIVE_HEART_SVG_PATH} transform="translate(122 30) scale(3.6)" fill={color} />
      <Path d={DECORATIVE_HEART_SVG_PATH} transform="translate(72 26) scale(1.1)" fill={color} />
    </Icon>
  </View>
);

interface AmountFieldProps {
  ref: RefObject<TextInput | null>;
  value: string;
  onChangeText: (text: string) => void;
  onFocus: () => void;
}

/**
 * The text field for the amount. It does not open the phone's keyboard, because the screen has its
 * own number keys.
 */
export function AmountField({ ref, value, onChangeText, onFocus }: AmountFieldProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View className="overflow-hidden rounded-3xl bg-surface px-5 py-[18px]">
      <BackgroundHearts color={rgbToRgba(colors.primary, 0.14)} />
      <ThemedText type="moment" className="font-bold">
        {t('转账金额')}
      </ThemedText>
      <TextInput
        ref={ref}
        inputMode="none"
        accessibilityLabel={t('转账金额')}
        allowFontScaling={false}
        placeholder="0.00"
        placeholderTextColor={rgbToRgba(colors.textMuted, 0.5)}
        cursorColor={rgbToHex(colors.primary)}
        selectionColor={rgbToHex(colors.primary)}
        value={value}
        onChangeText={onChangeText}
        onFocus={() => {
          onFocus();
          hideAndroidKeyboard();
        }}
        className="mt-1.5 h-16 w-full p-0 text-text [font-size:52px]"
        style={{ fontFamily: 'Quicksand' }}
      />
    </View>
  );
}
