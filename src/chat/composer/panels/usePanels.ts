import { use, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, type LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue, withTiming, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useKeyboardOverlap } from '../bar/useComposerBottomPadding';
import { PanelHeightContext } from './PanelHeightContext';
import { callWhenKeyboardIsOpen } from './callWhenKeyboardIsOpen';

export type PanelKind = 'sticker' | 'action';

type PanelState =
  | { kind: 'closed' }
  | { kind: 'open'; panel: PanelKind }
  /** The user has started to type. The panel stays visible until the keyboard covers it. */
  | { kind: 'waitingForKeyboard'; panel: PanelKind }
  /** The closing animation is running. */
  | { kind: 'closing'; panel: PanelKind };

const CLOSED_STATE: PanelState = { kind: 'closed' };
const PANEL_ANIMATION = { duration: 180, easing: Easing.out(Easing.cubic) };

export interface Panels {
  openPanel: PanelKind | null;
  /** The panel to render: the open one, or one that is closing. */
  visiblePanel: PanelKind | null;
  show: (panel: PanelKind) => void;
  close: () => void;
  /** Closes the panel as soon as the keyboard covers it, so that the composer does not move. */
  closeBehindKeyboard: () => void;
  onContentLayout: (event: LayoutChangeEvent) => void;
  height: SharedValue<number>;
  /** How much of the padding below the composer the panel covers, from 0 to 1. */
  paddingCoverage: SharedValue<number>;
  backdropOpacity: SharedValue<number>;
}

/** Stores the height of each panel's content. */
function usePanelHeights(bottomPadding: number) {
  const heights = useRef({ sticker: 0, action: 0 });
  return {
    /** Returns the height of a panel. Returns 0 if the panel was never opened. */
    getHeight: (panel: PanelKind): number => heights.current[panel],
    /** Stores the height of a rendered panel. Returns whether the height has changed. */
    measure(panel: PanelKind, { nativeEvent: { layout } }: LayoutChangeEvent): boolean {
      // Measured heights vary by tiny fractions. Subtract a little, so that the rounded height
      // stays the same.
      const layoutHeight = Math.ceil(layout.height - 0.01);
      // The sticker panel also fills the padding below the composer. Subtract this padding, because
      // it is animated separately.
      const height = layoutHeight - (panel === 'sticker' ? bottomPadding : 0);
      if (height <= 0 || height === heights.current[panel]) return false;
      heights.current[panel] = height;
      return true;
    },
  };
}

/** Holds the animated values of the panels. Does not decide when a panel opens or closes. */
function usePanelAnimation() {
  const ownHeight = useSharedValue(0);
  const height = use(PanelHeightContext) ?? ownHeight;
  const paddingCoverage = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);
  return {
    values: { height, paddingCoverage, backdropOpacity },
    /**
     * Animates the padding below the composer, which the sticker panel also fills, and the backdrop
     * of the action menu.
     */
    showSurroundings(panel: PanelKind) {
      paddingCoverage.set(withTiming(panel === 'sticker' ? 1 : 0, PANEL_ANIMATION));
      backdropOpacity.set(withTiming(panel === 'action' ? 1 : 0, PANEL_ANIMATION));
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

/**
 * Opens, closes and animates the panels below the composer. `closeKeyboard` is called as soon as a
 * panel is rendered behind the keyboard.
 */
export function usePanels(bottomPadding: number, closeKeyboard: () => void): Panels {
  const [state, setState] = useState<PanelState>(CLOSED_STATE);
  const openPanel = state.kind === 'open' ? state.panel : null;
  const visiblePanel = state.kind === 'closed' ? null : state.panel;
  const { getHeight, measure } = usePanelHeights(bottomPadding);
  const animation = usePanelAnimation();
  const keyboardOverlap = useKeyboardOverlap();

  const startOpening = useEffectEvent((panel: PanelKind) => {
    animation.showSurroundings(panel);
    const contentHeight = getHeight(panel);
    const keyboardHeight = Keyboard.isVisible() ? Keyboard.metrics()?.height : undefined;
    if (keyboardHeight) {
      // The keyboard covers the panel, so open the panel at its full height without an animation.
      animation.setHeight(contentHeight || Math.max(0, keyboardHeight - keyboardOverlap));
    } else if (contentHeight > 0) {
      animation.growTo(contentHeight);
    }
    closeKeyboard();
  });
  // Start the animations in an effect, after the panel is rendered. Otherwise the composer would
  // move up and leave an empty space below.
  useEffect(() => {
    if (openPanel) startOpening(openPanel);
  }, [openPanel]);

  const finishClosing = () =>
    setState((current) => (current.kind === 'closing' ? CLOSED_STATE : current));
  const startClosing = (panel: PanelKind) => {
    setState({ kind: 'closing', panel });
    animation.close(finishClosing);
  };

  const isWaitingForKeyboard = state.kind === 'waitingForKeyboard';
  const closeCoveredPanel = useEffectEvent(() => {
    if (visiblePanel) startClosing(visiblePanel);
  });
  useEffect(() => {
    if (!isWaitingForKeyboard) return undefined;
    // If no keyboard appears, because the user types on a hardware keyboard, the panel closes after
    // a timeout.
    return callWhenKeyboardIsOpen(() => closeCoveredPanel());
  }, [isWaitingForKeyboard]);

  return {
    openPanel,
    visiblePanel,
    ...animation.values,
    show: (panel) => setState({ kind: 'open', panel }),
    close() {
      if (visiblePanel) startClosing(visiblePanel);
    },
    closeBehindKeyboard() {
      if (!openPanel) return;
      animation.hideBackdrop();
      setState({ kind: 'waitingForKeyboard', panel: openPanel });
    },
    onContentLayout(event) {
      if (!visiblePanel) return;
      const hasChanged = measure(visiblePanel, event);
      if (hasChanged && openPanel) animation.growTo(getHeight(openPanel));
    },
  };
}
