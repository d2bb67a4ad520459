import { use, useRef } from 'react';
import { Keyboard } from 'react-native';
import { Easing, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  useComposerBottomPadding,
  useComposerPaddingBehindKeyboard,
} from '../bar/useComposerBottomPadding';
import { PanelHeightContext } from './PanelHeightContext';

export type PanelKind = 'sticker' | 'action';

interface PanelAppearance {
  /** Whether the panel also covers the padding between the composer and the edge of the screen. */
  coversBottomPadding: boolean;
  /** Whether the chat behind the composer is blurred. */
  hasBackdrop: boolean;
}

const PANEL_APPEARANCE: Record<PanelKind, PanelAppearance> = {
  sticker: { coversBottomPadding: true, hasBackdrop: false },
  action: { coversBottomPadding: false, hasBackdrop: true },
};

const PANEL_ANIMATION = { duration: 180, easing: Easing.out(Easing.cubic) };

/**
 * A screen with a `PanelHeightContext` can have only one composer, because the context contains
 * only one height.
 */
export function usePanelAnimation() {
  const bottomPadding = useComposerBottomPadding();
  const paddingBehindKeyboard = useComposerPaddingBehindKeyboard();
  const ownHeight = useSharedValue(0);
  const height = use(PanelHeightContext) ?? ownHeight;
  const paddingCoverage = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);
  /** The height of each panel's content, or 0 if the panel was never opened. */
  const measuredHeights = useRef({ sticker: 0, action: 0 });

  /**
   * Returns the target value of `height`, or 0 if the panel was never opened. Excludes the padding
   * that the panel covers, because `paddingCoverage` animates the padding separately.
   */
  const getTargetHeight = (panel: PanelKind): number => {
    const coveredPadding = PANEL_APPEARANCE[panel].coversBottomPadding ? bottomPadding : 0;
    return Math.max(0, measuredHeights.current[panel] - coveredPadding);
  };

  /** Returns the keyboard's height without the part that covers the composer's bottom padding. */
  const getHeightBehindKeyboard = (): number => {
    const keyboardHeight = (Keyboard.isVisible() && Keyboard.metrics()?.height) || 0;
    return Math.max(0, keyboardHeight - paddingBehindKeyboard);
  };

  return {
    height,
    paddingCoverage,
    backdropOpacity,
    /** Opens a panel. Call this while the keyboard that the panel replaces is still open. */
    open(panel: PanelKind) {
      const { coversBottomPadding, hasBackdrop } = PANEL_APPEARANCE[panel];
      paddingCoverage.set(withTiming(coversBottomPadding ? 1 : 0, PANEL_ANIMATION));
      backdropOpacity.set(withTiming(hasBackdrop ? 1 : 0, PANEL_ANIMATION));
      const targetHeight = getTargetHeight(panel);
      const heightBehindKeyboard = getHeightBehindKeyboard();
      if (heightBehindKeyboard > 0) {
        // Do not animate the height, because the keyboard still covers the panel.
        height.set(targetHeight || heightBehindKeyboard);
      } else if (targetHeight > 0) {
        height.set(withTiming(targetHeight, PANEL_ANIMATION));
      }
      // Otherwise, the panel opens for the first time. `adaptToContent` then animates the height.
    },
    /** Stores the height of a panel's content. Returns whether the height has changed. */
    storeMeasuredHeight(panel: PanelKind, measuredHeight: number): boolean {
      // Measured heights vary by tiny fractions. Without the subtraction, 300.001 would be rounded
      // up to 301.
      const roundedHeight = Math.ceil(measuredHeight - 0.01);
      if (roundedHeight <= 0 || roundedHeight === measuredHeights.current[panel]) return false;
      measuredHeights.current[panel] = roundedHeight;
      return true;
    },
    /** Adapts an open panel to its measured height. */
    adaptToContent: (panel: PanelKind) =>
      height.set(withTiming(getTargetHeight(panel), PANEL_ANIMATION)),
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
