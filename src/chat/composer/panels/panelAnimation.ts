import { use, useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useComposerBottomPadding } from '../bar/useComposerBottomPadding';
import { PanelHeightContext } from './PanelHeightContext';

export type PanelKind = 'sticker' | 'action';

/**
 * Whether each panel also covers the padding between the composer and the edge of the screen, and
 * whether the chat behind the composer is blurred.
 */
const PADDING_AND_BACKDROP_BY_PANEL = {
  sticker: { fillsBottomPadding: true, hasBackdrop: false },
  action: { fillsBottomPadding: false, hasBackdrop: true },
} satisfies Record<PanelKind, { fillsBottomPadding: boolean; hasBackdrop: boolean }>;

const PANEL_ANIMATION = { duration: 180, easing: Easing.out(Easing.cubic) };

/** Stores the height of each panel's content. */
export function usePanelHeights() {
  const bottomPadding = useComposerBottomPadding();
  const layoutHeights = useRef({ sticker: 0, action: 0 });
  return {
    /**
     * Returns the height of a panel, or 0 if the panel was never opened. Some panels also cover the
     * padding below the composer. Their height does not include this padding, because
     * `paddingCoverage` animates it separately.
     */
    getHeight(panel: PanelKind): number {
      const { fillsBottomPadding } = PADDING_AND_BACKDROP_BY_PANEL[panel];
      const coveredPadding = fillsBottomPadding ? bottomPadding : 0;
      return Math.max(0, layoutHeights.current[panel] - coveredPadding);
    },
    /** Stores the height of a rendered panel. Returns whether the height has changed. */
    storeHeight(panel: PanelKind, { nativeEvent: { layout } }: LayoutChangeEvent): boolean {
      // Measured heights vary by tiny fractions. Without the subtraction, 300.001 would be rounded
      // up to 301.
      const height = Math.ceil(layout.height - 0.01);
      if (height <= 0 || height === layoutHeights.current[panel]) return false;
      layoutHeights.current[panel] = height;
      return true;
    },
  };
}

interface OpeningPanelHeights {
  /** The height of the panel's content, or 0 if the panel was never measured. */
  contentHeight: number;
  /** The height that the keyboard covers now, or 0 if no keyboard is open. */
  heightBehindKeyboard: number;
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
    /** Opens a panel. If both heights are 0, call `growTo` when the panel has been measured. */
    open(panel: PanelKind, { contentHeight, heightBehindKeyboard }: OpeningPanelHeights) {
      const { fillsBottomPadding, hasBackdrop } = PADDING_AND_BACKDROP_BY_PANEL[panel];
      paddingCoverage.set(withTiming(fillsBottomPadding ? 1 : 0, PANEL_ANIMATION));
      backdropOpacity.set(withTiming(hasBackdrop ? 1 : 0, PANEL_ANIMATION));
      // The open keyboard still covers the panel, so no animation of the height is visible.
      if (heightBehindKeyboard > 0) height.set(contentHeight || heightBehindKeyboard);
      else if (contentHeight > 0) height.set(withTiming(contentHeight, PANEL_ANIMATION));
    },
    growTo: (newHeight: number) => height.set(withTiming(newHeight, PANEL_ANIMATION)),
    hideBackdrop: () => backdropOpacity.set(withTiming(0, PANEL_ANIMATION)),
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
