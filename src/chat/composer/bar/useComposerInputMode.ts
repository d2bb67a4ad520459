import { useState } from 'react';
import { inputModeAtom, useAtom } from '@/core/state';

/**
 * Returns whether the composer is in text mode or voice mode, and functions to switch. All chats
 * share the mode, but chats that accept no voice messages are always in text mode.
 */
export function useComposerInputMode(canSendVoice: boolean) {
  const [inputMode, setInputMode] = useAtom(inputModeAtom);
  const [shouldAutoFocus, setShouldAutoFocus] = useState(false);
  return {
    isVoice: inputMode === 'voice' && canSendVoice,
    shouldAutoFocus,
    showTextField(options: { shouldFocus: boolean }) {
      setShouldAutoFocus(options.shouldFocus);
      setInputMode('text');
    },
    showVoiceButton() {
      setShouldAutoFocus(false);
      setInputMode('voice');
    },
  };
}

export type ComposerInputMode = ReturnType<typeof useComposerInputMode>;
