import { useEffect, useState } from 'react';
import { AppState, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getLogoLayoutBesideNotch } from './getLogoLayoutBesideNotch';
import { AppNameLogo } from './AppNameLogo';

/** The minimum height of the top safe area on devices with a notch, in points. */
const MIN_NOTCH_INSET = 44;

/** Shows the app's logo beside the notch while the app is in the foreground. */
export function NotchLogoOverlay() {
  const { top } = useSafeAreaInsets();
  const { width } = useWindowDimensions();
  const [appState, setAppState] = useState(AppState.currentState);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', setAppState);
    return () => subscription.remove();
  }, []);
  if (top < MIN_NOTCH_INSET || appState !== 'active') return null;

  const layout = getLogoLayoutBesideNotch(width, top);
  return (
    <View
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      className="absolute inset-x-0 items-center"
      style={{ top: layout.top, zIndex: 99, elevation: 99 }}
    >
      <AppNameLogo width={layout.width} height={layout.height} />
    </View>
  );
}
