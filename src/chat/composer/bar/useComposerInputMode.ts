import { useState } from 'react';
import { inputModeAtom, useAtom } from '@/core/state';
import type { VoiceWarningInfo } from '../voice';

/**
 * Returns whether the composer is in text mode or voice mode, and functions to switch. All chats
 * share the mode, but chats that accept no voice messages are always in text mode.
 */
export function useComposerInputMode(canSendVoice: boolean) {
  const [inputMode, setInputMode] = useAtom(inputModeAtom);
  const [voiceHint, setVoiceHint] = useState<VoiceWarningInfo | null>(null);
  const [shouldAutoFocus, setShouldAutoFocus] = useState(false);
  return {
    isVoice: inputMode === 'voice' && canSendVoice,
    /** The hint above the composer while the user is recording. */
    voiceHint,
    setVoiceHint,
    shouldAutoFocus,
    showTextField(options: { shouldFocus: boolean }) {
      setShouldAutoFocus(options.shouldFocus);
      setVoiceHint(null);
      setInputMode('text');
    },
    showVoiceButton() {
      setShouldAutoFocus(false);
      setVoiceHint(null);
      setInputMode('voice');
    },
  };
}
