import { atom } from 'jotai';
import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { useActionMenu } from '../actions/useActionMenu';
import { useComposerText } from '../field/useComposerText';
import { useRequestReplyAfterTyping } from '../field/useRequestReplyAfterTyping';
import { useComposerPanels } from '../panels/useComposerPanels';
import type { ChatBarProps } from '../types';
import type { VoiceWarningInfo } from '../voice';
import { useComposerHandle } from './useComposerHandle';
import { useComposerInputMode } from './useComposerInputMode';
import { useSendFunctions } from './useSendFunctions';

/** Returns the state that the controls of the composer share, and their callbacks. */
export function useComposer(chat: ChatBarProps) {
  const field = useRef<TextInput>(null);
  // Only used if the screen does not store the draft.
  const [defaultDraftAtom] = useState(() => atom(''));
  const draftAtom = chat.draft ?? defaultDraftAtom;
  const [recordingHint, setRecordingHint] = useState<VoiceWarningInfo | null>(null);
  const actionMenu = useActionMenu(chat);

  const inputMode = useComposerInputMode(chat.handleSendRecognition !== undefined);
  const panels = useComposerPanels({
    field,
    trackContext: chat.trackContext,
    onBeforeOpen() {
      if (chat.onPanelOpen) chat.onPanelOpen();
      else chat.onFocus();
      inputMode.showTextField({ shouldFocus: false });
    },
    onBlur: chat.onBlur,
  });
  const restartReplyTimer = useRequestReplyAfterTyping(chat.handleGenerate);
  const composerText = useComposerText({
    draftAtom,
    field,
    mentions: chat.mentions,
    onMentionTrigger: chat.onMentionTrigger,
    onKeystroke: restartReplyTimer,
  });
  const sending = useSendFunctions({ chat, draftAtom, composerText, restartReplyTimer });
  useComposerHandle({ chat, field, inputMode, composerText, panels });

  return {
    /** The props that the screen has passed to the composer. */
    chat,
    /** Whether the chat is blocked. If so, all controls of the composer are disabled. */
    isBlocked: Boolean(chat.blockedByUser || chat.chatBlocked),
    field,
    /** Stores the text that the user is writing. `composerText` has functions to change it. */
    draftAtom,
    composerText,
    inputMode,
    panels,
    sending,
    /** The action menu, or undefined if the menu would be empty. */
    actionMenu,
    /** The hint above the composer while the user is recording a voice message. */
    recordingHint,
    setRecordingHint,
  };
}

export type ComposerState = ReturnType<typeof useComposer>;
