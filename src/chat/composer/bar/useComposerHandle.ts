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
  props: Pick<ChatBarProps, 'ref' | 'onFocus'>;
  fieldRef: RefObject<TextInput | null>;
  inputMode: ComposerInputMode;
  composerText: ComposerText;
  panels: ComposerPanels;
}

/** Sets the composer's `ref` to the functions with which the screen controls the composer. */
export function useComposerHandle({
  props,
  fieldRef,
  inputMode,
  composerText,
  panels,
}: ComposerHandleOptions): void {
  const openKeyboard = () => {
    panels.closeBehindKeyboard();
    // Browsers open the keyboard only if the field gets focus during the press itself.
    if (isWeb) fieldRef.current?.focus();
    setTimeout(() => focusAndOpenKeyboard(fieldRef.current), FOCUS_DELAY_MS);
  };

  useImperativeHandle(props.ref, () => ({
    closeStickerPicker() {
      if (panels.visiblePanel === 'sticker') panels.close();
    },
    closeImageMenu() {
      if (panels.visiblePanel === 'action') panels.close();
    },
    focusInput() {
      // Do not leave voice mode, because a voice message can also quote a message.
      openKeyboard();
      props.onFocus();
    },
    insertText(mention) {
      // If this ends the voice mode, the text field mounts and focuses itself.
      inputMode.showTextField({ shouldFocus: inputMode.isVoice });
      composerText.insertMention(mention);
      openKeyboard();
    },
  }));
}
