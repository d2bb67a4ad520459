import { useIsFocused } from 'expo-router';
import { useState, type ComponentType } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';

/**
 * The system reports no insets for a page that another screen covers. Without the last known ones
 * its header would move, and jump back into its place when the page returns.
 */
function useInsetsInView() {
  const insets = useSafeAreaInsets();
  const [known, setKnown] = useState(insets);
  const isInView = insets.top > 0;
  if (isInView && insets !== known) setKnown(insets);
  return isInView ? insets : known;
}

/**
 * The system's own bar lies over the pages, so that what stands at a page's end has to stay above.
 * And it asks for all pages at once, of which the start needs one.
 */
function UnderGlass({ Page }: { Page: ComponentType }) {
  const insets = useInsetsInView();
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

/** A tab's page as the tab bar needs it. */
export const tabPage =
  (Page: ComponentType): ComponentType =>
  () =>
    isChatGlassEffectAvailable() ? <UnderGlass Page={Page} /> : <Page />;
