import { useEffect, useEffectEvent, useState, type RefObject } from 'react';
import type { LayoutChangeEvent, TextInput } from 'react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { usePanelAnimation, type PanelKind } from './panelAnimation';
import { runWhenKeyboardIsOpen } from './runWhenKeyboardIsOpen';

/**
 * The state of the panel below the text field:
 * - `waitingForKeyboard`: the panel stays visible until the keyboard covers the panel.
 * - `closing`: the closing animation is running.
 */
type PanelState =
  { kind: 'closed' } | { kind: 'open' | 'waitingForKeyboard' | 'closing'; panel: PanelKind };

interface ComposerPanelsOptions {
  fieldRef: RefObject<TextInput | null>;
  /** Called when the user opens a panel, before the panel is rendered. */
  onBeforeOpen: () => void;
  /** Properties that are added to the analytics events. */
  trackContext?: AnalyticsProperties;
}

/** Opens and closes the panels below the text field. A panel that opens replaces the keyboard. */
export function useComposerPanels({ fieldRef, onBeforeOpen, trackContext }: ComposerPanelsOptions) {
  const [state, setState] = useState<PanelState>({ kind: 'closed' });
  const openPanel = state.kind === 'open' ? state.panel : null;
  const animation = usePanelAnimation();

  const startAnimation = useEffectEvent(() => {
    if (state.kind === 'open') {
      // Close the keyboard last, because the animation depends on the keyboard's height.
      animation.open(state.panel);
      fieldRef.current?.blur();
    } else if (state.kind === 'waitingForKeyboard') {
      animation.hideBackdrop();
    } else if (state.kind === 'closing') {
      animation.close(() =>
        // The user may have opened a panel again before this callback runs.
        setState((current) => (current.kind === 'closing' ? { kind: 'closed' } : current)),
      );
    }
  });
  // Start animations in an effect, after the panel is rendered. Otherwise the composer would move up
  // and leave an empty space below.
  useEffect(() => {
    startAnimation();
    if (state.kind !== 'waitingForKeyboard') return undefined;
    return runWhenKeyboardIsOpen(() => setState({ kind: 'closing', panel: state.panel }));
  }, [state]);

  const close = () => {
    const isVisible = state.kind === 'open' || state.kind === 'waitingForKeyboard';
    if (isVisible) setState({ kind: 'closing', panel: state.panel });
  };
  const toggle = (panel: PanelKind) => {
    if (openPanel === panel) {
      close();
    } else {
      onBeforeOpen();
      setState({ kind: 'open', panel });
    }
  };

  return {
    openPanel,
    /** The panel to render: the open one, or one that is closing. */
    visiblePanel: state.kind === 'closed' ? null : state.panel,
    /** Opens the stickers, or closes them if they are open. Analytics counts each press. */
    toggleStickers() {
      toggle('sticker');
      sensorTrack.click('chat_emoji_click', trackContext);
    },
    toggleActions() {
      if (openPanel !== 'action') sensorTrack.click('chat_menu_click', trackContext);
      toggle('action');
    },
    close,
    /** Closes the panel as soon as the keyboard covers it, so that the composer does not move. */
    closeBehindKeyboard() {
      if (openPanel) setState({ kind: 'waitingForKeyboard', panel: openPanel });
    },
    onContentLayout({ nativeEvent }: LayoutChangeEvent) {
      if (state.kind === 'closed') return;
      const { height } = nativeEvent.layout;
      animation.handleContentHeight(state.panel, height, state.kind === 'open');
    },
    /** The animated values that `PanelBox` and the layouts need. */
    ...animation.values,
  };
}

export type ComposerPanels = ReturnType<typeof useComposerPanels>;
