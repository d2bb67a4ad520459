import { useState } from 'react';
import { inputModeAtom, useAtom } from '@/core/state';
import type { VoiceWarningInfo } from '../voice';

/**
 * Returns whether the composer shows the text field or the button for voice messages, and functions
 * to switch. All chats share this mode, but chats that accept no voice messages always show the
 * text field.
 */
export function useInputMode(canSendVoice: boolean) {
  const [inputMode, setInputMode] = useAtom(inputModeAtom);
  const [voiceHint, setVoiceHint] = useState<VoiceWarningInfo | null>(null);
  /** Whether the text field takes the focus when it mounts. */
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
