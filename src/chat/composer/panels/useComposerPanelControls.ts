import { useEffect, useEffectEvent, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { usePanelAnimation, type PanelKind } from './panelAnimation';
import { runWhenKeyboardIsOpen } from './runWhenKeyboardIsOpen';

/**
 * The state of the panel below the text field:
 * - `waitingForKeyboard`: the panel stays visible until the keyboard covers the panel.
 * - `closing`: the closing animation is running.
 */
type PanelState =
  { kind: 'closed' } | { kind: 'open' | 'waitingForKeyboard' | 'closing'; panel: PanelKind };

interface ComposerPanelOptions {
  /** Called when the user opens a panel, before the panel is rendered. */
  onBeforeOpen: () => void;
  /** Called when the panel is rendered, so that the panel replaces the keyboard. */
  closeKeyboard: () => void;
}

/** Opens, closes and animates the panels below the composer. */
export function useComposerPanelControls({ onBeforeOpen, closeKeyboard }: ComposerPanelOptions) {
  const [state, setState] = useState<PanelState>({ kind: 'closed' });
  const openPanel = state.kind === 'open' ? state.panel : null;
  const animation = usePanelAnimation();

  const animate = useEffectEvent((newState: PanelState) => {
    switch (newState.kind) {
      case 'open':
        // Close the keyboard last, because the animation depends on the keyboard's height.
        animation.open(newState.panel);
        closeKeyboard();
        break;
      case 'waitingForKeyboard':
        animation.hideBackdrop();
        break;
      case 'closing':
        animation.close(() =>
          // The user may have opened a panel again before this callback runs.
          setState((current) => (current.kind === 'closing' ? { kind: 'closed' } : current)),
        );
        break;
      case 'closed':
        break;
    }
  });
  // Start animations in an effect, after the panel is rendered. Otherwise the composer would move up
  // and leave an empty space below.
  useEffect(() => {
    animate(state);
  }, [state]);

  useEffect(() => {
    if (state.kind !== 'waitingForKeyboard') return undefined;
    // With a hardware keyboard, no keyboard opens on the screen. `runWhenKeyboardIsOpen` then calls
    // back after a timeout, so the panel closes in any case.
    return runWhenKeyboardIsOpen(() => setState({ kind: 'closing', panel: state.panel }));
  }, [state]);

  const close = () => {
    if (state.kind !== 'closed') setState({ kind: 'closing', panel: state.panel });
  };
  return {
    openPanel,
    /** The panel to render: the open one, or one that is closing. */
    visiblePanel: state.kind === 'closed' ? null : state.panel,
    toggle(panel: PanelKind) {
      if (openPanel === panel) {
        close();
      } else {
        onBeforeOpen();
        setState({ kind: 'open', panel });
      }
    },
    close,
    /** Closes the panel as soon as the keyboard covers it, so that the composer does not move. */
    closeBehindKeyboard() {
      if (openPanel) setState({ kind: 'waitingForKeyboard', panel: openPanel });
    },
    onContentLayout({ nativeEvent }: LayoutChangeEvent) {
      if (state.kind === 'closed') return;
      const hasChanged = animation.storeMeasuredHeight(state.panel, nativeEvent.layout.height);
      if (hasChanged && state.kind === 'open') animation.adaptToContent(state.panel);
    },
    height: animation.height,
    /** How much of the composer's bottom padding the panel covers, from 0 (nothing) to 1 (all). */
    paddingCoverage: animation.paddingCoverage,
    backdropOpacity: animation.backdropOpacity,
  };
}
