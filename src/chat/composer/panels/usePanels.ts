import { use, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, type LayoutChangeEvent } from 'react-native';
import { Easing, useSharedValue, withTiming, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useKeyboardOverlap } from '../bar/useComposerBottomPadding';
import { PanelHeightContext } from './PanelHeightContext';
import { whenKeyboardIsOpen } from './whenKeyboardIsOpen';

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

/**
 * Opens, closes and animates the panels below the composer. `closeKeyboard` is called as soon as a
 * panel is rendered behind the keyboard.
 */
export function usePanels(bottomPadding: number, closeKeyboard: () => void): Panels {
  const [state, setState] = useState<PanelState>(CLOSED_STATE);
  const openPanel = state.kind === 'open' ? state.panel : null;
  const visiblePanel = state.kind === 'closed' ? null : state.panel;

  /** The measured height of each panel. 0 until the panel was opened once. */
  const contentHeights = useRef({ sticker: 0, action: 0 });
  const ownHeight = useSharedValue(0);
  const height = use(PanelHeightContext) ?? ownHeight;
  const paddingCoverage = useSharedValue(0);
  const backdropOpacity = useSharedValue(0);
  const keyboardOverlap = useKeyboardOverlap();

  const animateToContentHeight = (panel: PanelKind) =>
    height.set(withTiming(contentHeights.current[panel], PANEL_ANIMATION));

  const startOpening = useEffectEvent((panel: PanelKind) => {
    paddingCoverage.set(withTiming(panel === 'sticker' ? 1 : 0, PANEL_ANIMATION));
    backdropOpacity.set(withTiming(panel === 'action' ? 1 : 0, PANEL_ANIMATION));
    const contentHeight = contentHeights.current[panel];
    const keyboardHeight = Keyboard.isVisible() ? Keyboard.metrics()?.height : undefined;
    if (keyboardHeight) {
      // The keyboard covers the panel, so open the panel at its full height without an animation.
      height.set(contentHeight || Math.max(0, keyboardHeight - keyboardOverlap));
    } else if (contentHeight > 0) {
      animateToContentHeight(panel);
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
    paddingCoverage.set(withTiming(0, PANEL_ANIMATION));
    height.set(
      withTiming(0, PANEL_ANIMATION, (isFinished) => {
        if (isFinished) scheduleOnRN(finishClosing);
      }),
    );
  };

  const isWaitingForKeyboard = state.kind === 'waitingForKeyboard';
  const closeCoveredPanel = useEffectEvent(() => {
    if (visiblePanel) startClosing(visiblePanel);
  });
  useEffect(() => {
    if (!isWaitingForKeyboard) return undefined;
    return whenKeyboardIsOpen(() => closeCoveredPanel());
  }, [isWaitingForKeyboard]);

  return {
    openPanel,
    visiblePanel,
    height,
    paddingCoverage,
    backdropOpacity,
    show: (panel) => setState({ kind: 'open', panel }),
    close() {
      if (!visiblePanel) return;
      backdropOpacity.set(withTiming(0, PANEL_ANIMATION));
      startClosing(visiblePanel);
    },
    closeBehindKeyboard() {
      if (!openPanel) return;
      backdropOpacity.set(withTiming(0, PANEL_ANIMATION));
      setState({ kind: 'waitingForKeyboard', panel: openPanel });
    },
    onContentLayout({ nativeEvent: { layout } }) {
      if (!visiblePanel) return;
      // Measured heights vary by tiny fractions, which must not change the rounded height.
      const layoutHeight = Math.ceil(layout.height - 0.01);
      // The sticker panel also fills the padding below the composer, which has its own animation.
      const contentHeight = layoutHeight - (visiblePanel === 'sticker' ? bottomPadding : 0);
      if (contentHeight <= 0 || contentHeight === contentHeights.current[visiblePanel]) return;
      contentHeights.current[visiblePanel] = contentHeight;
      if (openPanel) animateToContentHeight(openPanel);
    },
  };
}
