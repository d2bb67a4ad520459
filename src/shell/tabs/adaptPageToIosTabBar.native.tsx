import { useIsFocused } from 'expo-router';
import { useState, type ComponentType } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasSystemTabBar } from './hasSystemTabBar';

/**
 * Returns the safe area of the page. While another screen covers the page, returns the last known
 * values: the system then reports no safe area, so the page's header would jump when the user comes
 * back.
 */
function useLastNonZeroSafeAreaInsets() {
  const insets = useSafeAreaInsets();
  const [lastInsets, setLastInsets] = useState(insets);
  // The app is always in portrait, so a visible page always has a top inset for the status bar. If
  // the inset is 0, another screen covers the page.
  const isVisible = insets.top > 0;
  if (isVisible && insets !== lastInsets) setLastInsets(insets);
  return isVisible ? insets : lastInsets;
}

/**
 * Adds padding where the system's tab bar covers the page. The bar mounts all tabs when the app
 * starts, so this component renders the page only after the user has opened its tab.
 */
function SystemTabBarPage({ Page }: { Page: ComponentType }) {
  const insets = useLastNonZeroSafeAreaInsets();
  const isOpen = useIsFocused();
  const [hasBeenOpen, setHasBeenOpen] = useState(isOpen);
  if (isOpen && !hasBeenOpen) setHasBeenOpen(true);

  return (
    <View className="flex-1 bg-surface" style={{ paddingBottom: insets.bottom }}>
      <SafeAreaInsetsContext.Provider value={{ ...insets, bottom: 0 }}>
        {hasBeenOpen ? <Page /> : null}
      </SafeAreaInsetsContext.Provider>
    </View>
  );
}

/**
 * Adapts the page of a tab to the tab bar that this device uses. Call this outside of components:
 * each call returns a new component, so React would remount the page at each render.
 */
export function adaptPageToIosTabBar(Page: ComponentType): ComponentType {
  return function TabPage() {
    return hasSystemTabBar() ? <SystemTabBarPage Page={Page} /> : <Page />;
  };
}
