import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toast, useToaster, type Toast } from '@/platform/toast';
import { ToastCard } from './toasts/ToastCard';

export interface ToasterProps {
  /** Names the host of a modal; the app-wide host has no name. */
  providerKey?: string;
}

/** A toast outlives the modal that closed before its time was up; the next one leaves it out. */
const isDue = ({ visible, createdAt, duration = Infinity }: Toast) =>
  visible && Date.now() < createdAt + duration;

/**
 * A host hears of changes only, and not before it is on the screen. Removing none makes it hear of
 * the toasts that were raised since it was drawn.
 */
const announceToasts = () => toast.remove('none');

/** Where toasts show. A modal needs a host of its own, or they would show below it. */
export function Toaster({ providerKey = 'DEFAULT' }: ToasterProps) {
  const { toasts } = useToaster({ providerKey });
  useEffect(announceToasts, []);
  const { top } = useSafeAreaInsets();
  return (
    <GestureHandlerRootView
      pointerEvents="box-none"
      aria-live="polite"
      style={[StyleSheet.absoluteFill, styles.host]}
    >
      <View
        pointerEvents="box-none"
        className="absolute inset-x-4 items-center gap-2"
        style={{ top: top + 16 }}
      >
        {toasts.filter(isDue).map((due) => (
          <ToastCard key={due.id} toast={due} />
        ))}
      </View>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ host: { zIndex: 1000 } });
