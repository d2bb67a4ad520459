import { useState } from 'react';
import { TextInput, View } from 'react-native';
import { ThemedText, useLengthLimit } from '@/ui/kit';
import { useRunAfterAutocorrection } from '@/ui/kit/useRunAfterAutocorrection';
import { rgbToHex, useTheme } from '@/ui/theme';
import { GROUP_NAME_LIMIT } from '../records/groupConstants';

interface GroupNameInputProps {
  value: string;
  onChangeText: (text: string) => void;
  onSubmitEditing: () => void;
  placeholder: string;
}

const PADDING = 16;
/** The largest font scale at which the text fits into the field. */
const MAX_FONT_SCALE = 2;

/**
 * A centred text field. It draws the placeholder itself, because the `placeholder` of a centred
 * `TextInput` has the cursor in its middle instead of at its start.
 */
export function GroupNameInput({
  value,
  onChangeText,
  onSubmitEditing,
  placeholder,
}: GroupNameInputProps) {
  const { colors } = useTheme();
  const field = useLengthLimit({ value, maxLength: GROUP_NAME_LIMIT, onChangeText });
  const submit = useRunAfterAutocorrection(onSubmitEditing);
  const [placeholderWidth, setPlaceholderWidth] = useState(0);
  return (
    <View className="h-[52px] w-full justify-center rounded-2xl bg-surface-muted">
      <View
        aria-hidden
        pointerEvents="none"
        className="absolute inset-0 items-center justify-center"
        style={{ opacity: value ? 0 : 1 }}
      >
        <View onLayout={({ nativeEvent }) => setPlaceholderWidth(nativeEvent.layout.width)}>
          <ThemedText
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_FONT_SCALE}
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
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        selectionColor={rgbToHex(colors.primary)}
        className="h-full text-[16px] text-text web:outline-none"
        style={{
          paddingVertical: 0,
          paddingLeft: PADDING,
          // If the field is empty, move the cursor from the middle of the placeholder to its start.
          paddingRight: value ? PADDING : PADDING + placeholderWidth,
          // Always the same, because changing `textAlign` interrupts input methods, such as those
          // for Chinese.
          textAlign: 'center',
        }}
      />
    </View>
  );
}
