import { use, useRef } from 'react';
import { Keyboard } from 'react-native';
import { cancelAnimation, Easing, useSharedValue, withTiming } from 'react-native-reanimated';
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
 * Animates the space that the open panel takes up below the text field:
 *
 *     height of the content = `height` + `paddingCoverage` × bottom padding of the composer
 *
 * A screen with a `PanelHeightContext` can have only one composer, because the context contains only
 * one height.
 */
export function usePanelAnimation() {
  const bottomPadding = useComposerBottomPadding();
  const paddingBehindKeyboard = useComposerPaddingBehindKeyboard();
  const ownHeight = useSharedValue(0);
  const height = use(PanelHeightContext) ?? ownHeight;
  /** How much of the composer's bottom padding the panel covers, from 0 (nothing) to 1 (all). */
  const paddingCoverage = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);
  /** The height of each panel's content. Undefined if the panel was never opened. */
  const contentHeights = useRef<Partial<Record<PanelKind, number>>>({});

  /** Returns the `height` for an open panel, or undefined if its content was never measured. */
  const getOpenHeight = (panel: PanelKind): number | undefined => {
    const contentHeight = contentHeights.current[panel];
    if (contentHeight === undefined) return undefined;
    const coveredPadding = PANEL_APPEARANCE[panel].coversBottomPadding ? bottomPadding : 0;
    return Math.max(0, contentHeight - coveredPadding);
  };

  /** Returns the keyboard's height without the part that covers the composer's bottom padding. */
  const getHeightBehindKeyboard = (): number => {
    const keyboardHeight = (Keyboard.isVisible() && Keyboard.metrics()?.height) || 0;
    return Math.max(0, keyboardHeight - paddingBehindKeyboard);
  };

  return {
    values: { height, paddingCoverage, backdropOpacity },
    /** Opens a panel. Call this while the keyboard that the panel replaces is still open. */
    open(panel: PanelKind) {
      const { coversBottomPadding, hasBackdrop } = PANEL_APPEARANCE[panel];
      paddingCoverage.set(withTiming(coversBottomPadding ? 1 : 0, PANEL_ANIMATION));
      backdropOpacity.set(withTiming(hasBackdrop ? 1 : 0, PANEL_ANIMATION));
      const openHeight = getOpenHeight(panel);
      const heightBehindKeyboard = getHeightBehindKeyboard();
      if (heightBehindKeyboard > 0) {
        // Do not animate the height, because the keyboard still covers the panel.
        height.set(openHeight ?? heightBehindKeyboard);
      } else if (openHeight !== undefined) {
        height.set(withTiming(openHeight, PANEL_ANIMATION));
      } else {
        // Stop the animation of another panel that may still be closing. `handleContentHeight`
        // opens this panel when its content has been measured.
        cancelAnimation(height);
      }
    },
    /** Call this when the content of a panel was measured. Adapts the height of an open panel. */
    handleContentHeight(panel: PanelKind, measuredHeight: number, isOpen: boolean) {
      // Measured heights vary by tiny fractions. Without the subtraction, 300.001 would be rounded
      // up to 301.
      const contentHeight = Math.ceil(measuredHeight - 0.01);
      if (contentHeight <= 0 || contentHeight === contentHeights.current[panel]) return;
      contentHeights.current[panel] = contentHeight;
      if (isOpen) height.set(withTiming(getOpenHeight(panel) ?? 0, PANEL_ANIMATION));
    },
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
