import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { AiDialogueState } from '../session';
import { AudioWaveform } from './AudioWaveform';

const HINT_TEXT_CLASS = 'text-[14px] leading-6 text-white/70';

interface InterruptButtonProps {
  label: string;
  isEnabled: boolean;
  onInterrupt: () => void;
}

interface CallHintProps {
  aiState?: AiDialogueState;
  isReconnecting: boolean;
  canInterrupt: boolean;
  onInterrupt: () => void;
}

/** Shows what the role is doing. While the role thinks or speaks, a touch interrupts it. */
export function CallHint({ aiState, isReconnecting, canInterrupt, onInterrupt }: CallHintProps) {
  const { t } = useTranslation();
  if (isReconnecting) return <Text className={HINT_TEXT_CLASS}>{t('正在重新连接...')}</Text>;
  if (aiState === AiDialogueState.Listening) {
    return (
      <View className="flex-row items-center gap-2.5">
        <AudioWaveform />
        <Text className={HINT_TEXT_CLASS}>{t('正在听')}</Text>
      </View>
    );
  }
  // Treat the states "Interrupted" and "Finished" as speaking. Do the same while the state is
  // undefined, because the role is then about to greet the user.
  return (
    <InterruptButton
      label={t(aiState === AiDialogueState.Thinking ? '回复中' : '说话或点击打断')}
      isEnabled={canInterrupt}
      onInterrupt={onInterrupt}
    />
  );
}

/** Interrupts the role as soon as a finger touches the button. */
function InterruptButton({ label, isEnabled, onInterrupt }: InterruptButtonProps) {
  const touchOrPress = useInstantPressHandlers(onInterrupt);
  return (
    <Pressable accessibilityRole="button" disabled={!isEnabled} hitSlop={16} {...touchOrPress}>
      <Text className={HINT_TEXT_CLASS}>{label}</Text>
    </Pressable>
  );
}

/**
 * A press event within this time after the end of a touch belongs to that touch, so the button
 * ignores the event.
 */
const DUPLICATE_PRESS_WINDOW_MS = 500;

/**
 * Returns event handlers that make a button react when a touch begins, not when it ends. A touch
 * fires `pressIn`, and then `pressOut` and usually `press`, in either order. Screen readers fire
 * only `press`.
 */
function useInstantPressHandlers(onTouchOrPress: () => void) {
  /**
   * The time at which the last touch ended, as a `performance.now()` timestamp. `Infinity` during a
   * touch, and `-Infinity` before the first touch.
   */
  const touchEndedAt = useRef(-Infinity);
  return {
    onPressIn() {
      touchEndedAt.current = Infinity;
      onTouchOrPress();
    },
    onPressOut() {
      touchEndedAt.current = performance.now();
    },
    onPress() {
      const isPartOfTouch = performance.now() < touchEndedAt.current + DUPLICATE_PRESS_WINDOW_MS;
      if (!isPartOfTouch) onTouchOrPress();
    },
  };
}
