import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { View } from 'react-native';
import type { StackPageProps } from '@/ui/kit/page/stackPageProps';

/** By then a phone has told of what was touched before. */
const LATE_MS = 1000;

/**
 * A phone that is busy with a new screen hears of the next touches only afterwards, and they still go
 * to the page below. Nothing there may answer them, or a double tap would open two screens. Later on
 * that page may have a dialog, which stands above all screens.
 */
export function OnlyInFront({ navigation, children }: StackPageProps) {
  const coveredAt = useRef(Infinity);
  useFocusEffect(
    useCallback(() => {
      coveredAt.current = Infinity;
      return () => {
        coveredAt.current = performance.now();
      };
    }, []),
  );
  const isTooLate = () =>
    !navigation.isFocused() && performance.now() - coveredAt.current < LATE_MS;
  return (
    <View style={{ flex: 1 }} onStartShouldSetResponderCapture={isTooLate}>
      {children}
    </View>
  );
}
