/*
 * Shows a field's title, followed by an icon if the field is required; a long title shrinks to
 * leave space for the icon.
 */
import { Text, View } from 'react-native';
import { RequiredIcon } from '@/ui/icons';

interface FieldLabelProps {
  text: string;
  required?: boolean;
}

export const FieldLabel = ({ text, required }: FieldLabelProps) => (
  <View className="shrink flex-row items-center gap-1">
    <Text className="shrink text-[16px] font-medium leading-6 text-text">{text}</Text>
    {required ? <RequiredIcon /> : null}
  </View>
);
