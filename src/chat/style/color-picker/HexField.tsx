import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TextInput } from 'react-native';
import { SEMANTIC_COLOR_TOKENS } from '@/ui/theme';
import { textColorForBackground } from '../../message/style/bubbleColors';
import { parseHexCode } from './hsv';

interface HexFieldProps {
  color: string;
  onChange: (color: string) => void;
}

/**
 * A text field for the hex code of the colour. The field has that colour as its background. Calls
 * `onChange` as soon as the user has typed a complete code.
 */
export function HexField({ color, onChange }: HexFieldProps) {
  const { t } = useTranslation();
  /** The text that the user has typed, and the picker's colour right after that. */
  const [draft, setDraft] = useState<{ text: string; color: string }>();
  // If the user has picked another colour since, show the code of that colour. On phones, the field
  // does not lose the focus when the user drags in the picker.
  const isDraftCurrent = draft?.color === color;
  const type = (text: string) => {
    const typedColor = parseHexCode(text);
    setDraft({ text, color: typedColor ?? color });
    if (typedColor) onChange(typedColor);
  };
  return (
    <TextInput
      accessibilityLabel={t('颜色代码')}
      value={isDraftCurrent ? draft.text : color.toUpperCase()}
      onChangeText={type}
      onBlur={() => setDraft(undefined)}
      maxLength={7}
      autoCapitalize="characters"
      autoCorrect={false}
      spellCheck={false}
      selectTextOnFocus
      className="h-12 w-full rounded-2xl border border-text/10 text-center text-[17px] font-semibold tracking-wider"
      style={{
        backgroundColor: color,
        color: textColorForBackground(color, SEMANTIC_COLOR_TOKENS.light.text),
      }}
    />
  );
}
