import { Button, type ButtonProps } from '@/ui/kit/Button';
import { ThemedActivityIndicator } from '@/ui/kit/shared/ThemedActivityIndicator';

interface ProceedButtonProps extends Pick<ButtonProps, 'text' | 'disabled' | 'onPress'> {
  /** Its press is being served. It keeps its colours meanwhile, and a second press does nothing. */
  isBusy: boolean;
}

/** Leads a new user on to the next page. */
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
