import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { toast, useToaster, type Toast } from '@/platform/toast';
import { useKeyboardPadding } from './overlay/useKeyboardPadding';
import { ToastCard } from './toasts/ToastCard';
import { useToastPosition } from './toasts/useToastPosition';

interface ToasterProps {
  /** Selects the toasts to show: those with the same `providerKey`. Only needed in modals. */
  providerKey?: string;
}

/** The toast library's name for the app's main toast host. */
const MAIN_TOAST_PROVIDER_KEY = 'DEFAULT';

/**
 * Returns the toasts to show. All modals share one list of toasts, so without `oldestTime`, a new
 * modal would also show the toasts of earlier modals.
 */
function useToastsForScreenOrModal(providerKey: string): Toast[] {
  const [oldestTime] = useState(() => (providerKey === MAIN_TOAST_PROVIDER_KEY ? 0 : Date.now()));
  const { toasts } = useToaster({ providerKey });
  useEffect(() => {
    // Show the toasts that were added before this component was mounted. The library passes on
    // toasts only after a change, so cause a change by removing an unknown id.
    toast.remove('none');
  }, []);
  return toasts.filter(({ visible, createdAt }) => visible && createdAt >= oldestTime);
}

/**
 * Shows toasts. Modals cover the app's toaster, so each modal with toasts renders another toaster.
 */
export function Toaster({ providerKey = MAIN_TOAST_PROVIDER_KEY }: ToasterProps) {
  const toasts = useToastsForScreenOrModal(providerKey);
  const position = useToastPosition(providerKey !== MAIN_TOAST_PROVIDER_KEY);
  const isAtBottom = 'bottom' in position;
  const keyboardSpace = useKeyboardPadding(isAtBottom ? position.bottom : 0);
  return (
    <View
      pointerEvents="box-none"
      aria-live="polite"
      style={[StyleSheet.absoluteFill, styles.host]}
    >
      <Animated.View
        // The key remounts the toasts when the position changes between top and bottom. Otherwise,
        // they would move across the screen.
        key={isAtBottom ? 'bottom' : 'top'}
        pointerEvents="box-none"
        className="absolute inset-x-4 items-center gap-2"
        style={[position, keyboardSpace]}
      >
        {toasts.map((hostToast) => (
          <ToastCard key={hostToast.id} toast={hostToast} isAtBottom={isAtBottom} />
        ))}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ host: { zIndex: 1000 } });
