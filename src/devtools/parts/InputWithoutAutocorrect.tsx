import { cn } from '@/core/app';
import { ThemedInput, type ThemedInputProps } from '@/ui/kit';

/** A text field for code. Turns off the keyboard's auto-correction and capitalization. */
export const InputWithoutAutocorrect = ({ className, style, ...input }: ThemedInputProps) => (
  <ThemedInput
    type="default"
    // Use a darker border, because the default border is hardly visible on a card.
    className={cn('border-text/30', className)}
    autoCapitalize="none"
    autoComplete="off"
    autoCorrect={false}
    spellCheck={false}
    style={[input.multiline && { textAlignVertical: 'top' }, style]}
    {...input}
  />
);
