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
import { announce } from '../announce';
import { ToastMark } from './ToastMark';

/** The thin line keeps the card apart from a dark screen, where its shadow is lost. */
const SHADOW = '0 6px 24px rgba(0, 0, 0, 0.16), 0 0 0 1px rgba(127, 127, 127, 0.22)';

interface ToastCardProps {
  toast: Toast;
  /** Comes from below, and goes there. */
  isAtFoot: boolean;
}

/** One toast. A press, or a flick to where it came from, sends it away. */
export function ToastCard({ toast, isAtFoot }: ToastCardProps) {
  const message = resolveValue(toast.message, toast);
  const dismiss = () => toasts.dismiss(toast.id);

  useEffect(() => {
    if (typeof message === 'string') announce(message);
  }, [message]);

  return (
    <Animated.View
      entering={(isAtFoot ? FadeInDown : FadeInUp).springify().damping(18).stiffness(220)}
      exiting={(isAtFoot ? FadeOutDown : FadeOutUp).duration(160)}
      layout={LinearTransition.duration(200)}
      pointerEvents="box-none"
      // As wide as all others: browsers would stretch the words when a longer message takes their place.
      className="w-full items-center"
    >
      {/* No larger than the card: on Android it takes every touch within it. */}
      <GestureHandlerRootView style={styles.root}>
        <GestureDetector
          gesture={Gesture.Fling()
            .direction(isAtFoot ? Directions.DOWN : Directions.UP)
            .runOnJS(true)
            .onEnd(dismiss)}
        >
          <Pressable
            role={toast.onPress && 'button'}
            tabIndex={toast.onPress ? 0 : -1}
            onPress={() => (toast.onPress ? toast.onPress(toast) : dismiss())}
            className="min-h-11 flex-row items-center gap-2.5 rounded-[15px] bg-surface px-4 py-2.5"
            style={{ boxShadow: SHADOW }}
          >
            {toast.type !== 'blank' && (
              <View className="shrink-0">
                <ToastMark type={toast.type} />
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
