import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { toast, useToaster, type Toast } from '@/platform/toast';
import { useHeaderPlace } from './headerPlace';
import { ToastCard } from './toasts/ToastCard';

export interface ToasterProps {
  /** Names the host of a modal; the app-wide host has no name. */
  providerKey?: string;
}

const APP_WIDE = 'DEFAULT';

/**
 * A toast outlives the modal that closed before its time was up, and hosts of modals share their
 * name: the next one leaves out what is older than itself.
 */
function useOwnToasts(providerKey: string): Toast[] {
  const [since] = useState(() => (providerKey === APP_WIDE ? 0 : Date.now()));
  const { toasts } = useToaster({ providerKey });
  return toasts.filter(({ visible, createdAt }) => visible && createdAt >= since);
}

/**
 * A host hears of changes only, and not before it is on the screen. Removing none makes it hear of
 * the toasts that were raised since it was drawn.
 */
const announceToasts = () => toast.remove('none');

/**
 * Where toasts show: below the header, whose title they would hide. A modal needs a host of its own,
 * or they would show under it.
 */
export function Toaster({ providerKey = APP_WIDE }: ToasterProps) {
  const toasts = useOwnToasts(providerKey);
  useEffect(announceToasts, []);
  const { bottom } = useHeaderPlace();
  return (
    <GestureHandlerRootView
      pointerEvents="box-none"
      aria-live="polite"
      style={[StyleSheet.absoluteFill, styles.host]}
    >
      <View
        pointerEvents="box-none"
        className="absolute inset-x-4 items-center gap-2"
        style={{ top: bottom + 8 }}
      >
        {toasts.map((own) => (
          <ToastCard key={own.id} toast={own} />
        ))}
      </View>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ host: { zIndex: 1000 } });
