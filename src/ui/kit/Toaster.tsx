import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { toast, useToaster, type Toast } from '@/platform/toast';
import { useKeyboardSpace } from './overlay/useKeyboardSpace';
import { ToastCard } from './toasts/ToastCard';
import { useToastPlace } from './toasts/useToastPlace';

interface ToasterProps {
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

/** Where toasts show. A modal needs a host of its own, or they would show under it. */
export function Toaster({ providerKey = APP_WIDE }: ToasterProps) {
  const toasts = useOwnToasts(providerKey);
  useEffect(announceToasts, []);
  const place = useToastPlace(providerKey !== APP_WIDE);
  const isAtFoot = 'bottom' in place;
  return (
    <View
      pointerEvents="box-none"
      aria-live="polite"
      style={[StyleSheet.absoluteFill, styles.host]}
    >
      <Animated.View
        // Toasts come anew where they belong now, in place of flying there.
        key={isAtFoot ? 'foot' : 'top'}
        pointerEvents="box-none"
        className="absolute inset-x-4 items-center gap-2"
        style={[place, useKeyboardSpace(isAtFoot ? place.bottom : 0)]}
      >
        {toasts.map((own) => (
          <ToastCard key={own.id} toast={own} isAtFoot={isAtFoot} />
        ))}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ host: { zIndex: 1000 } });
