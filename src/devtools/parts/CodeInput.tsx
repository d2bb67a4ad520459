import { cn } from '@/core/app';
import { ThemedInput, type ThemedInputProps } from '@/ui/kit';

/** For what a machine reads, so that no keyboard is to improve it. */
export const CodeInput = ({ className, style, ...input }: ThemedInputProps) => (
  <ThemedInput
    type="default"
    // The usual frame is lost on a card.
    className={cn('border-text/30', className)}
    autoCapitalize="none"
    autoComplete="off"
    autoCorrect={false}
    spellCheck={false}
    style={[input.multiline && { textAlignVertical: 'top' }, style]}
    {...input}
  />
);
