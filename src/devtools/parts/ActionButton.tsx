import { cn } from '@/core/app';
import { Button } from '@/ui/kit';

const DARK_LABEL = 'text-black/85';

const VARIANTS = {
  primary: { box: 'bg-primary', label: DARK_LABEL },
  success: { box: 'bg-success', label: DARK_LABEL },
  purple: { box: 'bg-[#C9A7F5]', label: DARK_LABEL },
  warning: { box: 'bg-gold', label: DARK_LABEL },
  danger: { box: 'bg-danger', label: DARK_LABEL },
  neutral: { box: 'bg-text/10', label: 'text-text' },
};

interface ActionButtonProps {
  label: string;
  variant?: keyof typeof VARIANTS;
  disabled?: boolean;
  onPress?: () => void;
}

export function ActionButton({ label, variant = 'neutral', disabled, onPress }: ActionButtonProps) {
  const { box, label: labelColor } = VARIANTS[variant];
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
