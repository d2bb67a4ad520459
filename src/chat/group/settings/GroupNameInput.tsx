import { useState } from 'react';
import { TextInput, View } from 'react-native';
import { ThemedText, useLengthLimit } from '@/ui/kit';
import { useWhenWritten } from '@/ui/kit/useWhenWritten';
import { rgbToHex, useTheme } from '@/ui/theme';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';

interface GroupNameInputProps {
  value: string;
  onChangeText: (text: string) => void;
  onSubmitEditing: () => void;
  placeholder: string;
}

const PADDING = 16;
/** How much larger letters may become before they outgrow the field. */
const MOST_SCALE = 2;

/**
 * A centred text field. While it is empty, the caret stands where the centred hint begins. Only the
 * room beside it changes for that: another alignment would break off an input method.
 */
export function GroupNameInput({
  value,
  onChangeText,
  onSubmitEditing,
  placeholder,
}: GroupNameInputProps) {
  const { colors } = useTheme();
  const field = useLengthLimit({ value, maxLength: GROUP_NAME_LIMIT, onChangeText });
  const submit = useWhenWritten(onSubmitEditing);
  const [hintWidth, setHintWidth] = useState(0);
  return (
    <View className="h-[52px] w-full justify-center rounded-2xl bg-surface-muted">
      <View
        aria-hidden
        pointerEvents="none"
        className="absolute inset-0 items-center justify-center"
        style={{ opacity: value ? 0 : 1 }}
      >
        <View onLayout={({ nativeEvent }) => setHintWidth(nativeEvent.layout.width)}>
          <ThemedText
            numberOfLines={1}
            maxFontSizeMultiplier={MOST_SCALE}
            className="text-[16px] text-text/70"
          >
            {placeholder}
          </ThemedText>
        </View>
      </View>
      <TextInput
        autoFocus
        accessibilityLabel={placeholder}
        {...field}
        onSubmitEditing={submit}
        returnKeyType="done"
        maxFontSizeMultiplier={MOST_SCALE}
        selectionColor={rgbToHex(colors.primary)}
        className="h-full text-[16px] text-text web:outline-none"
        style={{
          paddingVertical: 0,
          paddingLeft: PADDING,
          paddingRight: value ? PADDING : PADDING + hintWidth,
          textAlign: 'center',
        }}
      />
    </View>
  );
}
