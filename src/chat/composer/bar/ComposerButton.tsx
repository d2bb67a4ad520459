import { memo, type ComponentType } from 'react';
import { cn } from '@/core/app';
import type { IconProps } from '@/ui/icons/Icon';
import { Button, type ButtonProps } from '@/ui/kit/Button';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';

export interface ComposerButtonProps
  extends Pick<IconProps, 'color'>, Pick<ButtonProps, 'finishesWordItself'> {
  label: string;
  icon: ComponentType<IconProps>;
  /** The width and height of the icon. */
  size?: number;
  /** Whether the panel of this button is open. Undefined for buttons without a panel. */
  isOpen?: boolean;
  onPress: () => void;
  className?: string;
}

/**
 * An icon button of the composer. A press does not take the focus from the text field, so the
 * keyboard stays open. Passing a new `onPress` function does not re-render the button.
 */
export function ComposerButton({ onPress, ...button }: ComposerButtonProps) {
  const stableCallbacks = useStableCallbacks({ onPress });
  return <MemoizedButton {...button} {...stableCallbacks} />;
}

/** Memoized, because the composer re-renders often. */
const MemoizedButton = memo(
  ({ label, icon: Icon, size, color, isOpen, className, ...button }: ComposerButtonProps) => (
    <Button
      accessibilityLabel={label}
      aria-expanded={isOpen}
      className={cn('h-11 w-11 shrink-0 overflow-visible rounded-full', className)}
      {...button}
      {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
    >
      <Icon width={size} height={size} color={color} />
    </Button>
  ),
);
MemoizedButton.displayName = 'MemoizedButton';
