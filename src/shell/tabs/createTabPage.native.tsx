import { useIsFocused } from 'expo-router';
import { useState, type ComponentType } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';

/**
 * Returns the last known safe area while another screen covers the page. The system reports no
 * insets then, and the page's header would jump when the user comes back.
 */
function useLastVisibleInsets() {
  const insets = useSafeAreaInsets();
  const [lastInsets, setLastInsets] = useState(insets);
  const isVisible = insets.top > 0;
  if (isVisible && insets !== lastInsets) setLastInsets(insets);
  return isVisible ? insets : lastInsets;
}

/**
 * Adapts a page to the system's tab bar: adds padding, because the bar covers the end of the page,
 * and renders the page only when its tab is first opened, because the bar mounts all tabs at the
 * start.
 */
function SystemTabPage({ Page }: { Page: ComponentType }) {
  const insets = useLastVisibleInsets();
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

/** Adapts the page of a tab to the tab bar of this device. */
export const createTabPage =
  (Page: ComponentType): ComponentType =>
  () =>
    isChatGlassEffectAvailable() ? <SystemTabPage Page={Page} /> : <Page />;
