import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';
import { cn } from '@/core/app';
import { Button, DISABLED_BUTTON_CLASSES, type ButtonProps } from './Button';
import { FittedText } from './FittedText';
import { ThemedActivityIndicator } from './shared/ThemedActivityIndicator';

type GradientColors = readonly [string, string, ...string[]];

const DEFAULT_GRADIENT: GradientColors = ['#FF9FBC', '#FF6F9E'];

interface GradientButtonProps extends Omit<ButtonProps, 'variant' | 'children'> {
  /** Shows the button in grey. Unlike a disabled button, it can still be pressed. */
  inactive?: boolean;
  /**
   * Whether the button's action is running. During that time, the button ignores presses, but keeps
   * its colours.
   */
  isBusy?: boolean;
  gradientColors?: GradientColors;
  disabledGradientColors?: GradientColors;
}

/** The large button for a screen's main action. */
export function GradientButton({
  disabled,
  inactive,
  isBusy = false,
  text,
  className,
  textClassName,
  gradientColors = DEFAULT_GRADIENT,
  disabledGradientColors,
  slot,
  ...button
}: GradientButtonProps) {
  const looksDisabled = disabled || inactive;
  const colors = looksDisabled ? disabledGradientColors : gradientColors;
  return (
    <Button
      disabled={disabled || isBusy}
      aria-busy={isBusy}
      accessibilityLabel={text}
      className={cn(
        'gap-2 rounded-full px-6 py-4',
        className,
        looksDisabled && DISABLED_BUTTON_CLASSES.box,
      )}
      {...button}
    >
      {colors ? (
        <LinearGradient
          colors={colors}
          start={{ x: 0, y: 0.5 }}
          end={{ x: 1, y: 0.5 }}
          style={StyleSheet.absoluteFill}
        />
      ) : null}
      {isBusy ? <ThemedActivityIndicator size="small" color="#ffffff" /> : slot}
      <FittedText
        minimumFontScale={0.75}
        className={cn(
          'shrink text-center text-[20px] font-semibold leading-6 text-white',
          textClassName,
          looksDisabled && DISABLED_BUTTON_CLASSES.label,
        )}
      >
        {text}
      </FittedText>
    </Button>
  );
}
