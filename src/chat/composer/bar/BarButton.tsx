import type { ReactNode } from 'react';
import { cn } from '@/core/app';
import { Button } from '@/ui/kit';
import { keepFocus } from '@/ui/kit/keepFocus';

interface BarButtonProps {
  label: string;
  /** Of what opens and closes a panel. */
  isOpen?: boolean;
  onPress: () => void;
  className?: string;
  children: ReactNode;
}

/** A control beside the text field, which keeps its cursor and the keyboard. */
export const BarButton = ({ label, isOpen, onPress, className, children }: BarButtonProps) => (
  <Button
    accessibilityLabel={label}
    aria-expanded={isOpen}
    className={cn('h-11 w-11 shrink-0 overflow-visible rounded-full', className)}
    onPress={onPress}
    {...keepFocus}
  >
    {children}
  </Button>
);
