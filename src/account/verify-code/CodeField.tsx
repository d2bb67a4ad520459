import { useState, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, TextInput, View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';
import { hideSystemKeyboard } from '@/ui/kit/hideSystemKeyboard';
import { MAX_KEY_FONT_SCALE } from './DigitKeypad';

interface CodeFieldProps {
  field: RefObject<TextInput | null>;
  code: string;
  length: number;
  /**
   * Whether the boxes are dimmed. The text field still accepts typing, so `onChange` must ignore
   * the text while this is true.
   */
  disabled: boolean;
  onChange: (text: string) => void;
  onSubmit: () => void;
}

/** Codes with up to this many digits have larger boxes. */
const MAX_SHORT_CODE_LENGTH = 4;

/**
 * Shows each digit of a code in a box. An invisible text field above the boxes receives input from
 * hardware keyboards, pasted codes and codes that the system fills in. The field opens no on-screen
 * keyboard, because the screen has its own keypad.
 */
export function CodeField({ field, code, length, disabled, onChange, onSubmit }: CodeFieldProps) {
  const { t } = useTranslation();
  const [isFocused, setIsFocused] = useState(false);
  const next = Math.min(code.length, length - 1);

  return (
    <View
      className={cn(
        'flex-row justify-center',
        length > MAX_SHORT_CODE_LENGTH ? 'gap-2' : 'gap-4',
        disabled && 'opacity-60',
      )}
    >
      {Array.from({ length }, (_, i) => (
        <View
          key={i}
          aria-hidden
          className={cn(
            'max-w-16 flex-1 items-center justify-center rounded-2xl border border-text/10 bg-surface',
            length > MAX_SHORT_CODE_LENGTH ? 'h-14' : 'h-[72px]',
            i < code.length && 'border-primary/40 bg-primary/15',
            isFocused && i === next && 'border-primary',
          )}
        >
          <ThemedText
            type="2xl"
            maxFontSizeMultiplier={MAX_KEY_FONT_SCALE}
            className="font-semibold"
          >
            {code[i]}
          </ThemedText>
        </View>
      ))}
      <TextInput
        ref={field}
        autoFocus
        accessibilityLabel={t('验证码')}
        value={code}
        onChangeText={onChange}
        onSubmitEditing={onSubmit}
        blurOnSubmit={false}
        onFocus={() => {
          setIsFocused(true);
          hideSystemKeyboard();
        }}
        onBlur={() => setIsFocused(false)}
        inputMode="none"
        autoComplete="one-time-code"
        autoCorrect={false}
        caretHidden
        style={[StyleSheet.absoluteFill, styles.unseen]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  unseen: { color: 'transparent', backgroundColor: 'transparent', textAlign: 'center' },
});
