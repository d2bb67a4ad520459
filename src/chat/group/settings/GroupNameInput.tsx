import { useState } from 'react';
import { TextInput, View } from 'react-native';
import { ThemedText, useLengthLimit } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';

interface GroupNameInputProps {
  value: string;
  onChangeText: (text: string) => void;
  onSubmitEditing: () => void;
  placeholder: string;
}

const PADDING = 16;

/** A centred text field. While it is empty, the caret stands where the centred hint begins. */
export function GroupNameInput({
  value,
  onChangeText,
  onSubmitEditing,
  placeholder,
}: GroupNameInputProps) {
  const { colors } = useTheme();
  const field = useLengthLimit({ value, maxLength: GROUP_NAME_LIMIT, onChangeText });
  const [fieldWidth, setFieldWidth] = useState(0);
  const [hintWidth, setHintWidth] = useState(0);
  const isMeasured = fieldWidth > 0 && hintWidth > 0;
  const start = isMeasured ? PADDING + (fieldWidth - 2 * PADDING - hintWidth) / 2 : PADDING;
  return (
    <View
      className="h-[52px] w-full justify-center rounded-2xl bg-surface-muted"
      onLayout={({ nativeEvent }) => setFieldWidth(nativeEvent.layout.width)}
    >
      <View
        aria-hidden
        pointerEvents="none"
        className="absolute inset-0 items-center justify-center"
        style={{ opacity: value ? 0 : 1 }}
      >
        <View onLayout={({ nativeEvent }) => setHintWidth(nativeEvent.layout.width)}>
          <ThemedText numberOfLines={1} className="text-[16px] text-text/70">
            {placeholder}
          </ThemedText>
        </View>
      </View>
      <TextInput
        autoFocus
        accessibilityLabel={placeholder}
        {...field}
        onSubmitEditing={onSubmitEditing}
        returnKeyType="done"
        selectionColor={rgbToHex(colors.primary)}
        className="h-full text-[16px] text-text web:outline-none"
        style={{
          paddingVertical: 0,
          paddingLeft: value ? PADDING : start,
          paddingRight: PADDING,
          textAlign: value ? 'center' : 'left',
        }}
      />
    </View>
  );
}
