import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { toast, useToaster, type Toast } from '@/platform/toast';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';
import { ToastCard } from './toasts/ToastCard';
import { useToastPosition } from './toasts/useToastPosition';

interface ToasterProps {
  /** Name of the toast host, if it is in a modal. The app's main host has no name. */
  providerKey?: string;
}

/** The name by which the toast library knows the app's host. */
const APP_TOAST_HOST = 'DEFAULT';

/**
 * Returns the toasts of a host. All modals use the same host name, and a toast can remain after its
 * modal has closed. So the host in a new modal ignores toasts that are older than itself.
 */
function useHostToasts(providerKey: string): Toast[] {
  const [oldestTime] = useState(() => (providerKey === APP_TOAST_HOST ? 0 : Date.now()));
  const { toasts } = useToaster({ providerKey });
  return toasts.filter(({ visible, createdAt }) => visible && createdAt >= oldestTime);
}

/** Shows toasts. A modal needs its own toaster, because it covers that of the app. */
export function Toaster({ providerKey = APP_TOAST_HOST }: ToasterProps) {
  const toasts = useHostToasts(providerKey);
  useEffect(() => {
    // The library notifies a new host only of changes. Removing a toast that does not exist counts
    // as a change, so the host then also shows the toasts that were created earlier.
    toast.remove('none');
  }, []);
  const position = useToastPosition(providerKey !== APP_TOAST_HOST);
  const isAtBottom = 'bottom' in position;
  return (
    <View
      pointerEvents="box-none"
      aria-live="polite"
      style={[StyleSheet.absoluteFill, styles.host]}
    >
      <Animated.View
        // When the position changes between top and bottom, mount the toasts again, so that they do
        // not move across the screen.
        key={isAtBottom ? 'bottom' : 'top'}
        pointerEvents="box-none"
        className="absolute inset-x-4 items-center gap-2"
        style={[position, useKeyboardSpace(isAtBottom ? position.bottom : 0)]}
      >
        {toasts.map((hostToast) => (
          <ToastCard key={hostToast.id} toast={hostToast} isAtBottom={isAtBottom} />
        ))}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ host: { zIndex: 1000 } });
