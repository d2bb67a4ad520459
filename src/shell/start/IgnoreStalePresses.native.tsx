import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { View } from 'react-native';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/** A touch can arrive at most this long after another screen has opened. */
const MAX_TOUCH_DELAY_MS = 1000;

/**
 * Ignores touches on a page that another screen has just covered. Phones deliver touches late while
 * they render a new screen, and still send them to the page below, so a double tap would open two
 * screens. Later touches are allowed, because a covered page can show a modal above all screens.
 */
export function IgnoreStalePresses({ navigation, children }: StackPageProps) {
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
