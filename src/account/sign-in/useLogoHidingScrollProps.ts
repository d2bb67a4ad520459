import { useRef } from 'react';
import { TextInput, type LayoutChangeEvent, type ScrollView } from 'react-native';
import { isWeb } from '@/platform/device';

/** The height of the logo, its title and the gap below them. */
const LOGO_HEIGHT = 188;

/**
 * Scrolls the logo out of view while the keyboard is open on a phone, because the space above the
 * keyboard is too small for the whole page. Returns the props of the page's scroll view.
 */
export function useLogoHidingScrollProps() {
  const scrollView = useRef<ScrollView>(null);
  const viewHeight = useRef(0);
  const contentHeight = useRef(0);

  const updateScrollPosition = () => {
    if (isWeb) return;
    const hiddenHeight = Math.max(0, contentHeight.current - viewHeight.current);
    const isTyping = !!TextInput.State.currentlyFocusedInput();
    // If the page is too long for the screen even with the keyboard closed, keep the position to
    // which the user has scrolled.
    if (hiddenHeight > 0 && !isTyping) return;
    scrollView.current?.scrollTo({ y: Math.min(hiddenHeight, LOGO_HEIGHT) });
  };

  return {
    ref: scrollView,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
      viewHeight.current = nativeEvent.layout.height;
      updateScrollPosition();
    },
    onContentSizeChange: (_width: number, height: number) => {
      contentHeight.current = height;
      updateScrollPosition();
    },
  };
}
