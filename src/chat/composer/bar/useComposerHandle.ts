import { useImperativeHandle, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { isWeb } from '@/platform/device';
import { focusAndOpenKeyboard } from '@/ui/kit';
import type { ComposerText } from '../field/useComposerText';
import type { ComposerPanels } from '../panels/useComposerPanels';
import type { ChatBarProps } from '../types';
import type { ComposerInputMode } from './useComposerInputMode';

/** After this delay, the text field has mounted, and any modal in front of it has closed. */
const FOCUS_DELAY_MS = 100;

interface ComposerHandleOptions {
  chat: Pick<ChatBarProps, 'ref' | 'onFocus'>;
  field: RefObject<TextInput | null>;
  inputMode: ComposerInputMode;
  composerText: ComposerText;
  panels: ComposerPanels;
}

/** Sets the composer's `ref` to the functions with which the screen controls the composer. */
export function useComposerHandle({
  chat,
  field,
  inputMode,
  composerText,
  panels,
}: ComposerHandleOptions): void {
  /** Focuses the text field as soon as it is visible, so that the keyboard replaces the panel. */
  const focusField = () => {
    panels.closeBehindKeyboard();
    // Browsers open the keyboard only if the field gets focus during the press itself.
    if (isWeb) field.current?.focus();
    setTimeout(() => focusAndOpenKeyboard(field.current), FOCUS_DELAY_MS);
  };

  useImperativeHandle(chat.ref, () => ({
    closeStickerPicker() {
      if (panels.visiblePanel === 'sticker') panels.close();
    },
    closeImageMenu() {
      if (panels.visiblePanel === 'action') panels.close();
    },
    focusInput() {
      // Called when the user quotes a message. Do not leave voice mode, because a voice message can
      // also quote a message.
      focusField();
      chat.onFocus();
    },
    insertText(text) {
      // In voice mode, the text field mounts only now. It must take the focus immediately, because
      // browsers open the keyboard only during a press. `focusField` is too late for that.
      inputMode.showTextField({ shouldFocus: inputMode.isVoice });
      composerText.insert(text);
      focusField();
    },
  }));
}
