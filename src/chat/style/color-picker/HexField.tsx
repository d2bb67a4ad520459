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
  const [draft, setDraft] = useState<string>();
  const type = (text: string) => {
    setDraft(text);
    const typedColor = parseHexCode(text);
    if (typedColor) onChange(typedColor);
  };
  return (
    <TextInput
      accessibilityLabel={t('颜色代码')}
      value={draft ?? color.toUpperCase()}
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
