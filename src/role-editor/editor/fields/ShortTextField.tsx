import { Text, View } from 'react-native';
import { WriteIcon } from '@/ui/icons';
import { ThemedInput, type ThemedInputProps } from '@/ui/kit';

interface ShortTextFieldProps extends ThemedInputProps {
  accessibilityLabel: string;
  /** The unit after a number. Fields without a unit show a pencil instead. */
  unit?: string;
}

/** A field with a single line of right-aligned text. */
export const ShortTextField = ({ unit, ...input }: ShortTextFieldProps) => (
  <View className="min-w-0 flex-1 flex-row items-center justify-end gap-2">
    <ThemedInput
      {...input}
      className="min-h-11 min-w-0 flex-1 py-0 text-right text-[16px] web:text-ellipsis"
    />
    {unit ? <Text className="text-[14px] leading-5 text-text/70">{unit}</Text> : <WriteIcon />}
  </View>
);
