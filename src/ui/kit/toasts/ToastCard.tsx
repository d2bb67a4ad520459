import { useEffect } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import {
  Directions,
  Gesture,
  GestureDetector,
  GestureHandlerRootView,
} from 'react-native-gesture-handler';
import Animated, {
  FadeInDown,
  FadeInUp,
  FadeOutDown,
  FadeOutUp,
  LinearTransition,
} from 'react-native-reanimated';
import { resolveValue, toast as toasts, type Toast } from '@/platform/toast';
import { announceToScreenReader } from '../announceToScreenReader';
import { ToastIcon } from './ToastIcon';

/** A shadow and a thin outline. On a dark screen, only the outline is visible. */
const CARD_SHADOW = '0 6px 24px rgba(0, 0, 0, 0.16), 0 0 0 1px rgba(127, 127, 127, 0.22)';

interface ToastCardProps {
  toast: Toast;
  /**
   * Whether the toast is at the bottom of the screen. The toast then also enters and leaves at the
   * bottom edge.
   */
  isAtBottom: boolean;
}

/** A toast. The user can dismiss it with a press, or a swipe to the edge from which it came. */
export function ToastCard({ toast, isAtBottom }: ToastCardProps) {
  const message = resolveValue(toast.message, toast);
  const dismiss = () => toasts.dismiss(toast.id);

  useEffect(() => {
    if (typeof message === 'string') announceToScreenReader(message);
  }, [message]);

  return (
    <Animated.View
      entering={(isAtBottom ? FadeInDown : FadeInUp).springify().damping(18).stiffness(220)}
      exiting={(isAtBottom ? FadeOutDown : FadeOutUp).duration(160)}
      layout={LinearTransition.duration(200)}
      pointerEvents="box-none"
      // Always use the full width. If the width depended on the text, `LinearTransition` would
      // stretch the toast in browsers when its text changes.
      className="w-full items-center"
    >
      {/* On Android, this view blocks all touches in its area, so keep it as small as the card. */}
      <GestureHandlerRootView style={styles.root}>
        <GestureDetector
          gesture={Gesture.Fling()
            .direction(isAtBottom ? Directions.DOWN : Directions.UP)
            .runOnJS(true)
            .onEnd(dismiss)}
        >
          <Pressable
            role={toast.onPress && 'button'}
            tabIndex={toast.onPress ? 0 : -1}
            onPress={() => (toast.onPress ? toast.onPress(toast) : dismiss())}
            className="min-h-11 flex-row items-center gap-2.5 rounded-[15px] bg-surface px-4 py-2.5"
            style={{ boxShadow: CARD_SHADOW }}
          >
            {toast.type !== 'blank' && (
              <View className="shrink-0">
                <ToastIcon type={toast.type} />
              </View>
            )}
            {typeof message === 'string' ? (
              <Text className="shrink text-[15px] font-medium leading-[21px] text-text">
                {message}
              </Text>
            ) : (
              message
            )}
          </Pressable>
        </GestureDetector>
      </GestureHandlerRootView>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ root: { maxWidth: 360 } });
