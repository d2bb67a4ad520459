import { useEffect, useEffectEvent, useState } from 'react';
import { Keyboard, type LayoutChangeEvent } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { useComposerPaddingBehindKeyboard } from '../bar/useComposerBottomPadding';
import { runWhenKeyboardIsOpen } from './runWhenKeyboardIsOpen';
import { usePanelAnimation, usePanelHeights, type PanelKind } from './panelAnimation';

/**
 * The state of the panel below the text field:
 * - Any state → `open`: the user presses the button of a panel.
 * - `open` → `waitingForKeyboard`: the text field gets the focus. The panel stays visible until the
 *   keyboard covers it.
 * - `open` or `waitingForKeyboard` → `closing`: the panel is closed with an animation.
 * - `closing` → `closed`: the animation has ended.
 */
type PanelState =
  | { kind: 'closed' }
  | { kind: 'open'; panel: PanelKind }
  | { kind: 'waitingForKeyboard'; panel: PanelKind }
  | { kind: 'closing'; panel: PanelKind };

const CLOSED_STATE: PanelState = { kind: 'closed' };

export interface ComposerPanelControls {
  openPanel: PanelKind | null;
  /** The panel to render: the open one, or one that is closing. */
  visiblePanel: PanelKind | null;
  close: () => void;
  /** Closes the panel as soon as the keyboard covers it, so that the composer does not move. */
  closeBehindKeyboard: () => void;
  onContentLayout: (event: LayoutChangeEvent) => void;
  height: SharedValue<number>;
  /** How much of the composer's bottom padding the panel covers, from 0 (nothing) to 1 (all). */
  paddingCoverage: SharedValue<number>;
  backdropOpacity: SharedValue<number>;
}

interface ComposerPanelOptions {
  /** The padding between the composer and the edge of the screen, in points. */
  bottomPadding: number;
  /** Called when the user opens a panel, before the panel is rendered. */
  onBeforeOpen: () => void;
  /** Called when the panel is rendered, so that the panel replaces the keyboard. */
  closeKeyboard: () => void;
}

/** Opens, closes and animates the panels below the composer. */
export function useComposerPanelControls({
  bottomPadding,
  onBeforeOpen,
  closeKeyboard,
}: ComposerPanelOptions) {
  const [state, setState] = useState<PanelState>(CLOSED_STATE);
  const openPanel = state.kind === 'open' ? state.panel : null;
  const visiblePanel = state.kind === 'closed' ? null : state.panel;
  const { getHeight, storeHeight } = usePanelHeights(bottomPadding);
  const animation = usePanelAnimation();
  const paddingHiddenByKeyboard = useComposerPaddingBehindKeyboard();

  /**
   * Animates the panel to its height. When a panel opens for the first time without a keyboard, the
   * height is still unknown. `onContentLayout` then measures the panel and starts the animation.
   */
  const animateOpening = useEffectEvent((panel: PanelKind) => {
    animation.showSurroundings(panel);
    const contentHeight = getHeight(panel);
    const keyboardHeight = Keyboard.isVisible() ? Keyboard.metrics()?.height : undefined;
    if (keyboardHeight) {
      // The keyboard still covers the panel, so set the panel's full height without an animation.
      animation.setHeight(contentHeight || Math.max(0, keyboardHeight - paddingHiddenByKeyboard));
    } else if (contentHeight > 0) {
      animation.growTo(contentHeight);
    }
    closeKeyboard();
  });
  // Start the animation in an effect, after the panel is rendered. Otherwise the composer would
  // move up and leave an empty space below.
  useEffect(() => {
    if (openPanel) animateOpening(openPanel);
  }, [openPanel]);

  const finishClosing = () =>
    setState((current) => (current.kind === 'closing' ? CLOSED_STATE : current));
  const close = () => {
    if (!visiblePanel) return;
    setState({ kind: 'closing', panel: visiblePanel });
    animation.close(finishClosing);
  };

  const closeCoveredPanel = useEffectEvent(close);
  const isWaitingForKeyboard = state.kind === 'waitingForKeyboard';
  useEffect(() => {
    if (!isWaitingForKeyboard) return undefined;
    // With a hardware keyboard, no keyboard opens on the screen. `runWhenKeyboardIsOpen` then calls
    // back after a timeout, so the panel closes in any case.
    return runWhenKeyboardIsOpen(() => closeCoveredPanel());
  }, [isWaitingForKeyboard]);

  const panels: ComposerPanelControls = {
    openPanel,
    visiblePanel,
    height: animation.height,
    paddingCoverage: animation.paddingCoverage,
    backdropOpacity: animation.backdropOpacity,
    close,
    closeBehindKeyboard() {
      if (!openPanel) return;
      setState({ kind: 'waitingForKeyboard', panel: openPanel });
      animation.hideBackdrop();
    },
    onContentLayout(event) {
      if (!visiblePanel) return;
      const hasChanged = storeHeight(visiblePanel, event);
      if (hasChanged && openPanel) animation.growTo(getHeight(openPanel));
    },
  };
  return {
    panels,
    toggle(panel: PanelKind) {
      if (openPanel === panel) {
        close();
      } else {
        onBeforeOpen();
        setState({ kind: 'open', panel });
      }
    },
  };
}
