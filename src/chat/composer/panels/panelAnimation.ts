import { use, useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { PanelHeightContext } from './PanelHeightContext';

export type PanelKind = 'sticker' | 'action';

/**
 * Whether each panel also covers the padding between the composer and the edge of the screen, and
 * whether the chat behind the composer is blurred.
 */
const PADDING_AND_BACKDROP_BY_PANEL = {
  sticker: { fillsBottomPadding: true, hasBackdrop: false },
  action: { fillsBottomPadding: false, hasBackdrop: true },
} satisfies Record<PanelKind, object>;

const PANEL_ANIMATION = { duration: 180, easing: Easing.out(Easing.cubic) };

/** Stores the height of each panel's content. */
export function usePanelHeights(bottomPadding: number) {
  const heights = useRef({ sticker: 0, action: 0 });
  return {
    /** Returns the height of a panel. Returns 0 if the panel was never opened. */
    getHeight: (panel: PanelKind): number => heights.current[panel],
    /** Stores the height of a rendered panel. Returns whether the height has changed. */
    storeHeight(panel: PanelKind, { nativeEvent: { layout } }: LayoutChangeEvent): boolean {
      // Measured heights vary by tiny fractions. Without the subtraction, 300.001 would be rounded
      // up to 301.
      const layoutHeight = Math.ceil(layout.height - 0.01);
      // Some panels also cover the padding below the composer. Subtract the padding from the
      // height, because `paddingCoverage` animates it separately.
      const { fillsBottomPadding } = PADDING_AND_BACKDROP_BY_PANEL[panel];
      const height = layoutHeight - (fillsBottomPadding ? bottomPadding : 0);
      if (height <= 0 || height === heights.current[panel]) return false;
      heights.current[panel] = height;
      return true;
    },
  };
}

/**
 * Holds the animated values of the panels. Does not decide when a panel opens or closes.
 *
 * Some screens move their whole content up to make space for the panel. They get the panel's height
 * from `PanelHeightContext`, which contains only one height, so they can have only one composer.
 */
export function usePanelAnimation() {
  const ownHeight = useSharedValue(0);
  const height = use(PanelHeightContext) ?? ownHeight;
  const paddingCoverage = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);
  return {
    height,
    paddingCoverage,
    backdropOpacity,
    /**
     * Adjusts the screen around the panel. The action menu has a blurred backdrop behind the
     * composer. The sticker panel extends over the padding below the composer.
     */
    showSurroundings(panel: PanelKind) {
      const { fillsBottomPadding, hasBackdrop } = PADDING_AND_BACKDROP_BY_PANEL[panel];
      paddingCoverage.set(withTiming(fillsBottomPadding ? 1 : 0, PANEL_ANIMATION));
      backdropOpacity.set(withTiming(hasBackdrop ? 1 : 0, PANEL_ANIMATION));
    },
    hideBackdrop: () => backdropOpacity.set(withTiming(0, PANEL_ANIMATION)),
    setHeight: (newHeight: number) => height.set(newHeight),
    growTo: (newHeight: number) => height.set(withTiming(newHeight, PANEL_ANIMATION)),
    /**
     * Closes the panel, and calls `onEnd` after the animation. Does not call `onEnd` if the panel
     * opens again during the animation.
     */
    close(onEnd: () => void) {
      backdropOpacity.set(withTiming(0, PANEL_ANIMATION));
      paddingCoverage.set(withTiming(0, PANEL_ANIMATION));
      height.set(
        withTiming(0, PANEL_ANIMATION, (isFinished) => {
          if (isFinished) scheduleOnRN(onEnd);
        }),
      );
    },
  };
}
