/*
 * Draws a button whose variant sets both the background and a label colour to go with it. The two
 * are looked up as a pair, so a variant cannot get one without the other.
 */
import { cn } from '@/core/app';
import { Button } from '@/ui/kit';

const DARK_LABEL_CLASS = 'text-black/85';

/**
 * The keys are also the allowed values of the `variant` prop, so renaming one breaks its callers
 * at compile time.
 */
const VARIANT_CLASSES = {
  primary: { box: 'bg-primary', label: DARK_LABEL_CLASS },
  success: { box: 'bg-success', label: DARK_LABEL_CLASS },
  purple: { box: 'bg-[#C9A7F5]', label: DARK_LABEL_CLASS },
  warning: { box: 'bg-gold', label: DARK_LABEL_CLASS },
  danger: { box: 'bg-danger', label: DARK_LABEL_CLASS },
  neutral: { box: 'bg-text/10', label: 'text-text' },
};

interface ActionButtonProps {
  label: string;
  variant?: keyof typeof VARIANT_CLASSES;
  disabled?: boolean;
  onPress?: () => void;
}

export function ActionButton({ label, variant = 'neutral', disabled, onPress }: ActionButtonProps) {
  const { box, label: labelColor } = VARIANT_CLASSES[variant];
  return (
    <Button
      variant="secondary"
      text={label}
      disabled={disabled}
      onPress={onPress}
      className={cn('min-h-11 px-4', box, disabled && 'opacity-50')}
      textClassName={cn('text-[14px]', labelColor)}
    />
  );
}
