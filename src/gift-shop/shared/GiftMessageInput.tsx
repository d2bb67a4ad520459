/*
 * Draws the message field of a gift and, if the gift asks for one, a second field above it. Both
 * go through the same inner component, which puts a label over a box with a background image, a
 * multiline input and a character counter. The text lives in the parent: each field shows the
 * value it receives and reports edits through its callback, so nothing is stored here.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { cn } from '@/core/app';
import { ThemedInput, ThemedText } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import type { GiftExtraField } from '../catalogue/records';

/**
 * Applies to the message only. The second field takes its limit from `extraField.maxLength`.
 */
const MAX_MESSAGE_LENGTH = 200;

const BACKGROUND_IMAGES = {
  light: require('../../../assets/economy/shop/input-bg.png') as number,
  dark: require('../../../assets/economy/shop/input-bg-dark.png') as number,
};

interface GiftTextInputProps {
  label: string;
  value: string;
  placeholder?: string;
  maxLength: number;
  onChangeText?: (text: string) => void;
  /**
   * Sets the minimum height of the box: 46 pixels for the second field, 92 for the message.
   */
  className: string;
}

/**
 * `input` collects the props that go on to `ThemedInput` unchanged. The counter also reads `value`
 * and `maxLength` from it, so a text of 12 characters with a limit of 200 shows "12/200". `length`
 * counts UTF-16 units, so one emoji can count as two.
 */
function GiftTextInput({ label, className, ...input }: GiftTextInputProps) {
  const { colorScheme } = useTheme();
  return (
    <View className="gap-2">
      <ThemedText type="moment" className="px-1 font-bold">
        {label}
      </ThemedText>
      <View className={cn('z-0 overflow-hidden rounded-[18px]', className)}>
        <Image
          source={BACKGROUND_IMAGES[colorScheme]}
          accessibilityLabel=""
          contentFit="cover"
          contentPosition="top right"
          // Without the negative z-index, browsers draw the image above the text.
          style={{ position: 'absolute', zIndex: -1, width: '100%', height: '100%' }}
        />
        <ThemedInput
          {...input}
          multiline
          accessibilityLabel={label}
          className="min-h-0 grow py-[13px] pl-4 pr-16 text-[14px] leading-5 web:[field-sizing:content]"
          style={{ textAlignVertical: 'top' }}
        />
        <ThemedText type="sm" className="absolute bottom-2.5 right-3.5 text-text/70">
          {`${input.value.length}/${input.maxLength}`}
        </ThemedText>
      </View>
    </View>
  );
}

interface GiftMessageInputProps {
  value: string;
  onChangeText: (text: string) => void;
  extraField?: GiftExtraField;
  /**
   * Falls back to an empty string if missing, because the counter reads the length of the value.
   */
  extraValue?: string;
  onExtraValueChange?: (text: string) => void;
  className?: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * The field for the message that comes with a gift. Some gifts have a second field. For example, if
 * the gift is a house, the user can enter the name of a co-owner.
 */
export function GiftMessageInput({
  value,
  onChangeText,
  extraField,
  extraValue = '',
  onExtraValueChange,
  className,
  style,
}: GiftMessageInputProps) {
  const { t } = useTranslation();
  return (
    <View className={cn('w-full gap-3', className)} style={style}>
      {extraField ? (
        <GiftTextInput
          label={extraField.key === 'coOwnerName' ? t('房产证共有人') : extraField.key}
          value={extraValue}
          placeholder={extraField.placeholder}
          maxLength={extraField.maxLength}
          className="min-h-[46px]"
          onChangeText={onExtraValueChange}
        />
      ) : null}
      <GiftTextInput
        label={t('礼物赠言')}
        value={value}
        placeholder={t('愿世间所有的美好都属于你~')}
        maxLength={MAX_MESSAGE_LENGTH}
        className="min-h-[92px]"
        onChangeText={onChangeText}
      />
    </View>
  );
}
