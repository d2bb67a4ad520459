import { useState } from 'react';
import { useWindowDimensions, type LayoutChangeEvent } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppWidth } from '@/ui/kit';

/** Estimated height of the bar with the role's name. Used until the bar is measured. */
const ESTIMATED_BAR_HEIGHT = 78;
const MIN_BOTTOM_INSET = 20;

interface ElementSize {
  width: number;
  height: number;
}

const getLayoutSize = ({ nativeEvent: { layout } }: LayoutChangeEvent): ElementSize => ({
  width: Math.round(layout.width),
  height: Math.round(layout.height),
});

/** Measures the screen, and the bar with the role's name that remains when the card is closed. */
export function usePreviewSizes() {
  const { top, bottom } = useSafeAreaInsets();
  const appWidth = useAppWidth();
  const { height: windowHeight } = useWindowDimensions();
  const [measuredPage, setMeasuredPage] = useState<ElementSize>();
  const [barHeight, setBarHeight] = useState(ESTIMATED_BAR_HEIGHT);

  return {
    /** The size of the whole preview, which the images fill. The window's size until measured. */
    page: measuredPage ?? { width: appWidth, height: windowHeight },
    barHeight,
    /** The height of the window, which limits the height of the card. */
    windowHeight,
    topInset: top,
    bottomInset: Math.max(bottom, MIN_BOTTOM_INSET),
    measurePage: (event: LayoutChangeEvent) => {
      const size = getLayoutSize(event);
      const hasChanged = size.width !== measuredPage?.width || size.height !== measuredPage.height;
      if (size.width > 0 && size.height > 0 && hasChanged) setMeasuredPage(size);
    },
    measureBar: (event: LayoutChangeEvent) => {
      const { height } = getLayoutSize(event);
      if (height > 0) setBarHeight(height);
    },
  };
}
