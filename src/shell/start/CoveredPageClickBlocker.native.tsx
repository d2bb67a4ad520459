import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { View } from 'react-native';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/**
 * How long touches on the old page are ignored after another screen has opened, in milliseconds.
 */
const MAX_TOUCH_DELAY_MS = 1000;

/**
 * Ignores touches on a page that was just covered by another screen. Phones deliver touches late
 * while they render a new screen, so a double press would open two screens. Later touches must
 * work, because a covered page can open a modal above all screens.
 */
export function CoveredPageClickBlocker({ navigation, children }: StackPageProps) {
  const coveredAt = useRef(Infinity);
  useFocusEffect(
    useCallback(() => {
      coveredAt.current = Infinity;
      return () => {
        coveredAt.current = performance.now();
      };
    }, []),
  );
  const isStaleTouch = () => {
    const wasJustCovered = performance.now() - coveredAt.current < MAX_TOUCH_DELAY_MS;
    return !navigation.isFocused() && wasJustCovered;
  };
  return (
    <View style={{ flex: 1 }} onStartShouldSetResponderCapture={isStaleTouch}>
      {children}
    </View>
  );
}
