import { atom } from 'jotai';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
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

function getPlaceholderKey({ chatBlocked, blockedByUser }: ChatBarProps): string {
  if (chatBlocked) return '当前角色暂不可聊天';
  return blockedByUser ? '如需继续对话，可将对方移出黑名单' : '输入消息...';
}

/** Returns the state that the controls of the composer share, and their callbacks. */
export function useComposer(props: ChatBarProps) {
  const { t } = useTranslation();
  const fieldRef = useRef<TextInput>(null);
  // Only used if the screen does not store the draft.
  const [defaultDraftAtom] = useState(() => atom(''));
  const draftAtom = props.draft ?? defaultDraftAtom;
  const [recordingHint, setRecordingHint] = useState<VoiceWarningInfo | null>(null);
  const actionMenu = useActionMenu(props);
  /** Whether the chat is blocked, which disables all controls of the composer. */
  const isBlocked = Boolean(props.blockedByUser || props.chatBlocked);

  const inputMode = useComposerInputMode(props.handleSendRecognition !== undefined);
  const panels = useComposerPanels({
    fieldRef,
    trackContext: props.trackContext,
    onBeforeOpen() {
      const makeSpace = props.onPanelOpen ?? props.onFocus;
      makeSpace();
      inputMode.showTextField({ shouldFocus: false });
    },
  });
  const restartReplyTimer = useRequestReplyAfterTyping(props.handleGenerate);
  const composerText = useComposerText({
    draftAtom,
    fieldRef,
    mentions: props.mentions,
    onMentionTrigger: props.onMentionTrigger,
    onKeystroke: restartReplyTimer,
  });
  const sending = useSendFunctions({ props, draftAtom, composerText, restartReplyTimer });
  useComposerHandle({ props, fieldRef, inputMode, composerText, panels });

  return {
    /** The props that the screen has passed to the composer. */
    props,
    isBlocked,
    draftAtom,
    /** The props of `ComposerDraftField`. */
    textField: {
      ref: fieldRef,
      draftAtom,
      selection: composerText.selection,
      autoFocus: inputMode.shouldAutoFocus,
      placeholder: t(getPlaceholderKey(props)),
      onChangeText: composerText.handleChange,
      onMoveCursor: composerText.handleCursorMove,
      onSubmit: sending.sendDraft,
      onFocus() {
        if (isBlocked) return;
        panels.closeBehindKeyboard();
        props.onFocus();
      },
      onBlur() {
        // Do not report the blur if a panel has just replaced the keyboard.
        if (!panels.openPanel) props.onBlur?.();
      },
    },
    insertParentheses() {
      fieldRef.current?.focus();
      composerText.insertParentheses();
    },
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
