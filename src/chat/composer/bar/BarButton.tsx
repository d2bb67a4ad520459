import { memo, type ComponentType } from 'react';
import { cn } from '@/core/app';
import type { IconProps } from '@/ui/icons/Icon';
import { Button, type ButtonProps } from '@/ui/kit/Button';
import { keepFocus } from '@/ui/kit/keepFocus';

interface BarButtonProps extends Pick<IconProps, 'color'>, Pick<ButtonProps, 'finishesText'> {
  label: string;
  icon: ComponentType<IconProps>;
  /** Of the icon, for both sides. */
  size?: number;
  /** Of what opens and closes a panel. */
  isOpen?: boolean;
  onPress: () => void;
  className?: string;
}

/**
 * A control beside the text field, which keeps its cursor and the keyboard. It is not drawn again
 * for another role or another text.
 */
export const BarButton = memo(
  ({ label, icon: Glyph, size, color, isOpen, className, ...button }: BarButtonProps) => (
    <Button
      accessibilityLabel={label}
      aria-expanded={isOpen}
      className={cn('h-11 w-11 shrink-0 overflow-visible rounded-full', className)}
      {...button}
      {...keepFocus}
    >
      <Glyph width={size} height={size} color={color} />
    </Button>
  ),
);
BarButton.displayName = 'BarButton';
