import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { View } from 'react-native';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/**
 * How long touches on the old page are ignored after another screen has opened, in milliseconds.
 */
const MAX_TOUCH_DELAY_MS = 1000;

/**
 * Ignores touches on a page that was just covered by another screen. While a phone renders a new
 * screen, it delivers touches late and still sends them to the old page. Without this component, a
 * double press would open two screens. Later touches are allowed, because a covered page can open a
 * modal above all screens, whose buttons must work.
 */
export function CoveredPagePressFilter({ navigation, children }: StackPageProps) {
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
