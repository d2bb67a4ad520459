/*
 * Renders a controlled field that keeps no state: the parent supplies the text and receives each
 * edit. `color` is separate from `text`, so the field can keep a complete background colour while
 * the text is still incomplete, such as `#4`. The length limit of 7 fits `#` and six digits.
 */
import { useTranslation } from 'react-i18next';
import { TextInput } from 'react-native';
import { SEMANTIC_COLOR_TOKENS } from '@/ui/theme';
import { textColorForBackground } from '../../message/style/bubbleColors';

interface HexFieldProps {
  /** The background colour of the field. */
  color: string;
  text: string;
  onChangeText: (text: string) => void;
  onBlur: () => void;
}

/** A text field for the hex code of a colour. */
export function HexField({ color, text, onChangeText, onBlur }: HexFieldProps) {
  const { t } = useTranslation();
  return (
    <TextInput
      accessibilityLabel={t('颜色代码')}
      value={text}
      onChangeText={onChangeText}
      onBlur={onBlur}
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
