import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { TransferBtnSvg } from '@/ui/icons';
import { ThemedActivityIndicator, ThemedText, useMoveToastsAboveBottomView } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { rgbToHex, useTheme } from '@/ui/theme';

const KEY_HEIGHT = 45;
const KEY_GAP = 6;
const TOP_PADDING = 14;
const MIN_BOTTOM_PADDING = 20;
const KEYPAD_HEIGHT = 4 * KEY_HEIGHT + 3 * KEY_GAP;

/**
 * In browsers, keeps the cursor in the amount field when the user presses a number key. Phones need
 * no such props.
 */
const KEEP_FIELD_FOCUS_PROPS = {
  onMouseDown: (event: { preventDefault: () => void }) => event.preventDefault(),
};

interface TransferKeyboardProps {
  onKeyPress: (character: string) => void;
  onDelete: () => void;
  onTransfer: () => void;
  isBusy: boolean;
  /** Whether the keys are beside the amount instead of below it. */
  isBesideAmount: boolean;
}

interface KeyButtonProps {
  label: string;
  onPress: () => void;
  className?: string;
  children?: ReactNode;
}

const KeyButton = ({ label, onPress, className, children }: KeyButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    className={cn(
      'h-[45px] flex-1 items-center justify-center rounded-xl bg-surface active:opacity-60 dark:bg-surface-muted',
      className,
    )}
    onPress={onPress}
  >
    {children ?? (
      <ThemedText type="2xl" maxFontSizeMultiplier={1.6} style={{ fontFamily: 'Quicksand' }}>
        {label}
      </ThemedText>
    )}
  </Pressable>
);

/** The number keys for the amount, at the bottom of the screen. */
export function TransferKeyboard({
  onKeyPress,
  onDelete,
  onTransfer,
  isBusy,
  isBesideAmount,
}: TransferKeyboardProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const isMotionReduced = useReducedMotion();
  const bottom = Math.max(useSafeAreaInsets().bottom, MIN_BOTTOM_PADDING);
  const height = TOP_PADDING + KEYPAD_HEIGHT + bottom;
  useMoveToastsAboveBottomView(height);

  const renderKeys = (characters: string[]) =>
    characters.map((character) => (
      <KeyButton key={character} label={character} onPress={() => onKeyPress(character)} />
    ));
  return (
    <Animated.View
      {...KEEP_FIELD_FOCUS_PROPS}
      className={cn('flex-row bg-text/5 px-4', isBesideAmount && 'w-1/2 self-end rounded-tl-3xl')}
      style={[
        { gap: KEY_GAP, paddingTop: TOP_PADDING, paddingBottom: bottom },
        !isMotionReduced && {
          animationName: { from: { transform: [{ translateY: height }] } },
          animationDuration: 250,
          animationTimingFunction: 'ease-out',
        },
      ]}
    >
      <View className="flex-[3]" style={{ gap: KEY_GAP }}>
        <View className="flex-row" style={{ gap: KEY_GAP }}>
          {renderKeys(['1', '2', '3'])}
        </View>
        <View className="flex-row" style={{ gap: KEY_GAP }}>
          {renderKeys(['4', '5', '6'])}
        </View>
        <View className="flex-row" style={{ gap: KEY_GAP }}>
          {renderKeys(['7', '8', '9'])}
        </View>
        <View className="flex-row" style={{ gap: KEY_GAP }}>
          <KeyButton label="0" className="flex-[2]" onPress={() => onKeyPress('0')} />
          <KeyButton label="." onPress={() => onKeyPress('.')} />
        </View>
      </View>
      <View className="flex-1" style={{ gap: KEY_GAP }}>
        <KeyButton label={t('删除')} className="flex-none" onPress={onDelete}>
          <TransferBtnSvg color={rgbToHex(colors.text)} />
        </KeyButton>
        <KeyButton
          label={t('转账')}
          className="h-auto bg-primary px-2 dark:bg-primary"
          onPress={onTransfer}
        >
          {isBusy ? (
            <ThemedActivityIndicator color="#ffffff" />
          ) : (
            <FittedText
              minimumFontScale={0.6}
              className="text-center text-base font-bold text-white"
            >
              {t('转账')}
            </FittedText>
          )}
        </KeyButton>
      </View>
    </Animated.View>
  );
}
