import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TextInput } from 'react-native';
import { SEMANTIC_COLOR_TOKENS } from '@/ui/theme';
import { textColorForBackground } from '../../message/style/bubbleColors';
import { normalizeHexColor } from './hsv';

interface HexFieldProps {
  color: string;
  /**
   * Receives the colour in lower case. Pass it back unchanged as `color`. Otherwise the typed text is
   * replaced.
   */
  onChange: (color: string) => void;
}

/**
 * A text field for the hex code of the colour. The field has that colour as its background. Calls
 * `onChange` as soon as the user has typed a complete code.
 */
export function HexField({ color, onChange }: HexFieldProps) {
  const { t } = useTranslation();
  /** The text that the user has typed, and the colour at that time. */
  const [draft, setDraft] = useState<{ text: string; color: string }>();
  // Delete the typed text when the user picks another colour in the picker. `onBlur` is not enough,
  // because on phones, dragging in the picker does not blur the text field.
  if (draft && draft.color !== color) setDraft(undefined);
  const handleChangeText = (text: string) => {
    const typedColor = normalizeHexColor(text);
    setDraft({ text, color: typedColor ?? color });
    if (typedColor) onChange(typedColor);
  };
  return (
    <TextInput
      accessibilityLabel={t('颜色代码')}
      value={draft?.text ?? color.toUpperCase()}
      onChangeText={handleChangeText}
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
