import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import {
  MODAL_TOAST_PROVIDER_KEY,
  refreshToastHosts,
  useToaster,
  type Toast,
} from '@/platform/toast';
import { useKeyboardPadding } from './overlay/useKeyboardPadding';
import { ToastCard } from './toasts/ToastCard';
import { useToastPosition } from './toasts/useToastPosition';

interface ToasterProps {
  /**
   * Needed in modals. The toaster then shows the toasts that were created with this key, and not
   * those of the app.
   */
  providerKey?: typeof MODAL_TOAST_PROVIDER_KEY;
}

/** The toast library's key for toasts without a `providerKey`. */
const APP_TOAST_PROVIDER_KEY = 'DEFAULT';

function useToasts(isInModal: boolean): Toast[] {
  const providerKey = isInModal ? MODAL_TOAST_PROVIDER_KEY : APP_TOAST_PROVIDER_KEY;
  const { toasts } = useToaster({ providerKey });
  useEffect(() => {
    // Toasts that were added while this component mounted are missing from `toasts`.
    refreshToastHosts();
  }, []);
  // All modals have the same `providerKey`, so `toasts` can include toasts of a modal that was
  // closed before. Ignore toasts that are older than this modal.
  const [oldestTime] = useState(() => (isInModal ? Date.now() : 0));
  return toasts.filter(({ visible, createdAt }) => visible && createdAt >= oldestTime);
}

/**
 * Shows toasts. Modals cover the app's toaster, so each modal with toasts renders another toaster.
 */
export function Toaster({ providerKey }: ToasterProps) {
  const isInModal = providerKey !== undefined;
  const toasts = useToasts(isInModal);
  const position = useToastPosition(isInModal);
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
