import { useRef, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { ChatBarProps } from '../types';
import { useComposerPanelControls } from './useComposerPanelControls';

interface ComposerPanelsOptions extends Pick<ChatBarProps, 'trackContext' | 'onBlur'> {
  field: RefObject<TextInput | null>;
  /** Called when the user opens a panel, before the panel is rendered. */
  onBeforeOpen: () => void;
}

/**
 * Holds the state of the panels, and connects them with the text field: a panel that opens takes
 * the place of the keyboard.
 */
export function useComposerPanels({
  field,
  onBeforeOpen,
  onBlur,
  trackContext,
}: ComposerPanelsOptions) {
  /** Whether the field is losing its focus because a panel opens. */
  const isPanelClosingKeyboard = useRef(false);
  const { toggle, ...panels } = useComposerPanelControls({
    onBeforeOpen,
    closeKeyboard() {
      isPanelClosingKeyboard.current = field.current?.isFocused() ?? false;
      field.current?.blur();
    },
  });

  return {
    ...panels,
    /** Opens the stickers, or closes them if they are open. Analytics counts each press. */
    toggleStickers() {
      toggle('sticker');
      sensorTrack.click('chat_emoji_click', trackContext);
    },
    toggleActions() {
      if (panels.openPanel !== 'action') sensorTrack.click('chat_menu_click', trackContext);
      toggle('action');
    },
    /** Call this when the text field loses its focus. Calls `onBlur`, unless a panel opens. */
    handleFieldBlur() {
      const isReplacedByPanel = isPanelClosingKeyboard.current;
      isPanelClosingKeyboard.current = false;
      if (!isReplacedByPanel) onBlur?.();
    },
  };
}

export type ComposerPanels = ReturnType<typeof useComposerPanels>;
