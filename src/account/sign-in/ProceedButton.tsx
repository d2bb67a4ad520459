import { Button, type ButtonProps } from '@/ui/kit/Button';
import { ThemedActivityIndicator } from '@/ui/kit/shared/ThemedActivityIndicator';

interface ProceedButtonProps extends Pick<ButtonProps, 'text' | 'disabled' | 'onPress'> {
  /**
   * Whether a press is being handled. The button keeps its colours, but ignores further presses.
   */
  isBusy: boolean;
}

export const ProceedButton = ({ isBusy, disabled, onPress, text }: ProceedButtonProps) => (
  <Button
    variant="confirm"
    disabled={disabled}
    aria-disabled={disabled || isBusy}
    aria-busy={isBusy}
    slot={isBusy ? <ThemedActivityIndicator color="white" /> : undefined}
    text={text}
    onPress={isBusy ? undefined : onPress}
  />
);
