import type { ReactNode } from 'react';
import { Text, TouchableOpacity, View, type TouchableOpacityProps } from 'react-native';
import { cn } from '@/core/app';
import { useIgnoreDoublePress } from './useIgnoreDoublePress';
import { useRunAfterAutocorrection } from './useRunAfterAutocorrection';

/**
 * Extends the touch area of `secondary` buttons, whose height is too small for a finger. In
 * browsers, the class `touch-target` does the same.
 */
const SECONDARY_BUTTON_HIT_SLOP = { top: 7, bottom: 7 };

const PILL_CLASS = 'w-full rounded-full p-4';
const PILL_LABEL_CLASS = 'text-center text-[18px] leading-6';

const VARIANT_CLASSES = {
  default: { box: '', label: 'text-text' },
  confirm: { box: `${PILL_CLASS} bg-primary`, label: `${PILL_LABEL_CLASS} text-white` },
  danger: { box: `${PILL_CLASS} bg-danger`, label: `${PILL_LABEL_CLASS} text-white` },
  cancel: { box: `${PILL_CLASS} bg-cancel/40`, label: `${PILL_LABEL_CLASS} text-text/90` },
  linear: {
    box: 'min-h-11 w-full rounded-full border border-primary px-4 py-2',
    label: `${PILL_LABEL_CLASS} text-primary`,
  },
  transparent: { box: PILL_CLASS, label: `${PILL_LABEL_CLASS} text-text/60` },
  secondary: {
    box: 'touch-target self-start overflow-visible rounded-2xl bg-primary px-3 py-1.5',
    label: 'font-medium leading-6 text-white',
  },
};

type ButtonVariant = keyof typeof VARIANT_CLASSES;

const FILLED_VARIANTS: ReadonlySet<ButtonVariant> = new Set([
  'confirm',
  'danger',
  'cancel',
  'secondary',
]);

/** Class names of filled buttons while they are disabled. */
export const DISABLED_BUTTON_CLASSES = {
  box: 'bg-[#E9E9E9] dark:bg-[#474747]',
  label: 'text-[#B8B8B8] dark:text-[#6C6C6C]',
};

export interface ButtonProps extends Omit<TouchableOpacityProps, 'children'> {
  text?: string;
  textClassName?: string;
  variant?: ButtonVariant;
  /** Shown only when there is no `text`. */
  children?: ReactNode;
  /** Shown before the text or the children, usually an icon. */
  slot?: ReactNode;
  /**
   * Set this to true if `onPress` itself waits until the keyboard has autocorrected the last typed
   * word. By default, the button waits for the correction before it calls `onPress`.
   */
  finishesWordItself?: boolean;
}

/**
 * The app's standard button. Ignores a second press within half a second. Calls `onPress` after the
 * keyboard has autocorrected the last word, so that forms have the correct text.
 */
export function Button({
  onPress,
  text,
  textClassName,
  variant = 'default',
  children,
  slot,
  className,
  disabled,
  finishesWordItself = false,
  ...touchable
}: ButtonProps) {
  const pressAfterWord = useRunAfterAutocorrection(onPress);
  const press = useIgnoreDoublePress(finishesWordItself ? onPress : pressAfterWord);
  const { box, label } = VARIANT_CLASSES[variant];
  const isFilled = FILLED_VARIANTS.has(variant);
  const labelText = text ? (
    <Text
      allowFontScaling={false}
      className={cn(
        'shrink text-[14px] font-medium',
        label,
        slot && 'text-left',
        textClassName,
        disabled && isFilled && DISABLED_BUTTON_CLASSES.label,
      )}
    >
      {text}
    </Text>
  ) : null;

  return (
    <TouchableOpacity
      accessibilityRole="button"
      activeOpacity={0.7}
      disabled={disabled}
      onPress={press}
      hitSlop={variant === 'secondary' ? SECONDARY_BUTTON_HIT_SLOP : undefined}
      className={cn(
        'items-center justify-center overflow-hidden',
        text ? !slot && 'flex-row' : 'flex-row gap-1',
        box,
        className,
        disabled &&
          (isFilled ? DISABLED_BUTTON_CLASSES.box : variant !== 'default' && 'opacity-50'),
      )}
      {...touchable}
    >
      {labelText && slot ? (
        <View className="max-w-full flex-row items-center gap-1 px-1">
          <View className="shrink-0">{slot}</View>
          {labelText}
        </View>
      ) : (
        (labelText ?? (
          <>
            {slot}
            {children}
          </>
        ))
      )}
    </TouchableOpacity>
  );
}
