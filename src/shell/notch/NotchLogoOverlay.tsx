import { useEffect, useState } from 'react';
import { AppState, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { placeWordmark } from './placeWordmark';
import { Wordmark } from './Wordmark';

/** Only the room beside a notch is so high. */
const NOTCH_INSET = 44;

/** The product's name in the notch, while the app is in front. */
export function NotchLogoOverlay() {
  const { top } = useSafeAreaInsets();
  const { width } = useWindowDimensions();
  const [appState, setAppState] = useState(AppState.currentState);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', setAppState);
    return () => subscription.remove();
  }, []);
  if (top < NOTCH_INSET || appState !== 'active') return null;

  const place = placeWordmark(width, top);
  return (
    <View
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      className="absolute inset-x-0 items-center"
      style={{ top: place.top, zIndex: 99, elevation: 99 }}
    >
      <Wordmark width={place.width} height={place.height} />
    </View>
  );
}
