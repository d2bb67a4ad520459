import { useState } from 'react';
import { useWindowDimensions, type LayoutChangeEvent } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useColumnWidth } from '@/ui/kit';

/** The height of the bar before it is measured: avatar, padding and border. */
const BAR_HEIGHT = 78;
const LEAST_BOTTOM_INSET = 20;

interface Size {
  width: number;
  height: number;
}

const sizeOf = ({ nativeEvent: { layout } }: LayoutChangeEvent): Size => ({
  width: Math.round(layout.width),
  height: Math.round(layout.height),
});

/** Measures the screen and the bar of the profile. */
export function usePreviewSizes() {
  const { top, bottom } = useSafeAreaInsets();
  const window = { width: useColumnWidth(), height: useWindowDimensions().height };
  const [measured, setMeasured] = useState<Size>();
  const [barHeight, setBarHeight] = useState(BAR_HEIGHT);

  return {
    page: measured ?? window,
    barHeight,
    windowHeight: window.height,
    topInset: top,
    bottomInset: Math.max(bottom, LEAST_BOTTOM_INSET),
    measurePage: (event: LayoutChangeEvent) => {
      const size = sizeOf(event);
      const isNew = size.width !== measured?.width || size.height !== measured.height;
      if (size.width > 0 && size.height > 0 && isNew) setMeasured(size);
    },
    measureBar: (event: LayoutChangeEvent) => {
      const { height } = sizeOf(event);
      if (height > 0) setBarHeight(height);
    },
  };
}
