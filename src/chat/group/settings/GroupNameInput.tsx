import { useState } from 'react';
import { View } from 'react-native';
import { LimitedTextInput, ThemedText } from '@/ui/kit';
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
      <LimitedTextInput
        autoFocus
        accessibilityLabel={placeholder}
        value={value}
        maxLength={GROUP_NAME_LIMIT}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmitEditing}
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
