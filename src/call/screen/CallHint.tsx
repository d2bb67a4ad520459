import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { AiDialogueState } from '../session';
import { AudioWaveform } from './AudioWaveform';

const HINT_TEXT_CLASS = 'text-[14px] leading-6 text-white/70';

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
  switch (aiState) {
    case AiDialogueState.Listening:
      return (
        <View className="flex-row items-center gap-2.5">
          <AudioWaveform />
          <Text className={HINT_TEXT_CLASS}>{t('正在听')}</Text>
        </View>
      );
    case AiDialogueState.Thinking:
      return (
        <InterruptButton label={t('回复中')} isEnabled={canInterrupt} onInterrupt={onInterrupt} />
      );
    // Before the first state arrives, show the same button as for a speaking role, because the role
    // is about to greet the user.
    case undefined:
    case AiDialogueState.Speaking:
    case AiDialogueState.Interrupted:
    case AiDialogueState.Finished:
      return (
        <InterruptButton
          label={t('说话或点击打断')}
          isEnabled={canInterrupt}
          onInterrupt={onInterrupt}
        />
      );
  }
}

interface InterruptButtonProps {
  label: string;
  isEnabled: boolean;
  onInterrupt: () => void;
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
  const isTouching = useRef(false);
  /** A `performance.now()` timestamp. */
  const lastTouchEndedAt = useRef(-Infinity);
  return {
    onPressIn() {
      isTouching.current = true;
      onTouchOrPress();
    },
    onPressOut() {
      isTouching.current = false;
      lastTouchEndedAt.current = performance.now();
    },
    onPress() {
      const msSinceTouch = performance.now() - lastTouchEndedAt.current;
      const isPartOfTouch = isTouching.current || msSinceTouch < DUPLICATE_PRESS_WINDOW_MS;
      if (!isPartOfTouch) onTouchOrPress();
    },
  };
}
