import { atom } from 'jotai';
import { useImperativeHandle, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { useActionMenuItems } from '../actions/actionTiles';
import { useComposerText, type ComposerText } from '../field/useComposerText';
import { useRequestReplyAfterTyping } from '../field/useRequestReplyAfterTyping';
import { useComposerPanels } from '../panels/useComposerPanels';
import type { ComposerPanelControls } from '../panels/useComposerPanelControls';
import type { ChatBarProps } from '../types';
import type { VoiceWarningInfo } from '../voice';
import type { ComposerState } from './ComposerState';
import { useComposerBottomPadding } from './useComposerBottomPadding';
import { useComposerInputMode } from './useComposerInputMode';
import { useIsKeyboardOpen } from './useIsKeyboardOpen';
import { useSendFunctions } from './useSendFunctions';

function getPlaceholderKey({
  chatBlocked,
  blockedByUser,
}: Pick<ChatBarProps, 'chatBlocked' | 'blockedByUser'>): string {
  if (chatBlocked) return '当前角色暂不可聊天';
  return blockedByUser ? '如需继续对话，可将对方移出黑名单' : '输入消息...';
}

/**
 * Returns the state of the composer and the callbacks for its controls. Connects the text field,
 * the panels, and the switch between text and voice.
 */
export function useComposer(props: ChatBarProps): ComposerState {
  const { t } = useTranslation();
  const [defaultDraftAtom] = useState(() => atom(''));
  const draftAtom = props.draft ?? defaultDraftAtom;
  // The screen's `onFocus` does nothing but scroll to the end of the chat.
  const scrollToEnd = props.onFocus;
  const isBlocked = Boolean(props.blockedByUser || props.chatBlocked);

  const inputMode = useComposerInputMode(props.handleSendRecognition !== undefined);
  const [voiceHint, setVoiceHint] = useState<VoiceWarningInfo | null>(null);
  const isKeyboardOpen = useIsKeyboardOpen();
  const bottomPadding = useComposerBottomPadding();
  const actionMenuItems = useActionMenuItems(props.chatId, props.handleSendImage !== undefined);

  const restartReplyTimer = useRequestReplyAfterTyping(props.handleGenerate);
  const composerText = useComposerText({
    draftAtom,
    mentions: props.mentions,
    onKeystroke: restartReplyTimer,
  });
  const sending = useSendFunctions({
    chat: props,
    composerText,
    scrollToEnd,
    restartReplyTimer,
  });
  const { panels, toggleStickers, toggleActions, handleFieldBlur } = useComposerPanels({
    field: composerText.field,
    bottomPadding,
    trackContext: props.trackContext,
    onBeforeOpen() {
      if (props.onPanelOpen) props.onPanelOpen();
      else scrollToEnd();
      inputMode.showTextField({ shouldFocus: false });
    },
    onBlur: props.onBlur,
  });
  useComposerHandle(props.ref, { panels, inputMode, composerText, scrollToEnd });

  const hasActionMenu = props.renderActionMenu !== undefined || actionMenuItems.length > 0;
  return {
    draftAtom,
    textFieldProps: {
      ref: composerText.field,
      draftAtom,
      selection: composerText.selection,
      autoFocus: inputMode.shouldAutoFocus,
      placeholder: t(getPlaceholderKey(props)),
      onChangeText: composerText.change,
      onMoveCursor: composerText.moveCursor,
      onMentionTrigger: props.onMentionTrigger,
      onSubmit: sending.sendDraft,
      onFocus() {
        if (isBlocked) return;
        panels.closeBehindKeyboard();
        scrollToEnd();
      },
      onBlur: handleFieldBlur,
    },
    addParentheses() {
      sensorTrack.click('add_emote_click');
      composerText.field.current?.focus();
      composerText.insert('（）', 1);
    },
    sendDraft: sending.sendDraft,

    isBlocked,
    blockedStatusText: props.blockedStatusText,
    quotedMessage: props.quotedMessage ?? undefined,
    onClearQuote: props.onClearQuote,

    voice: props.handleSendRecognition && {
      isActive: inputMode.isVoice,
      toggle() {
        if (inputMode.isVoice) {
          inputMode.showTextField({ shouldFocus: true });
        } else {
          inputMode.showVoiceButton();
          panels.close();
        }
      },
      send: sending.sendRecording,
      hint: voiceHint,
      setHint: setVoiceHint,
    },
    stickers: props.handleSendSticker && {
      togglePanel: toggleStickers,
      send: sending.sendSticker,
    },
    actionMenu: hasActionMenu
      ? {
          togglePanel: toggleActions,
          chatId: props.chatId,
          items: actionMenuItems,
          renderMenu: props.renderActionMenu,
          hasRedDot:
            !props.renderActionMenu && actionMenuItems.some(({ showsRedDot }) => showsRedDot),
          sendImage(uri) {
            sending.sendImage(uri);
            panels.close();
          },
        }
      : undefined,
    panels,

    bottomPadding,
    hasAiModelButton: !isKeyboardOpen && !inputMode.isVoice && !panels.visiblePanel,
  };
}

interface ComposerHandleOptions {
  panels: ComposerPanelControls;
  inputMode: ReturnType<typeof useComposerInputMode>;
  composerText: ComposerText;
  scrollToEnd: () => void;
}

/** Sets `ref` to the functions with which the screen controls its composer. */
function useComposerHandle(
  ref: ChatBarProps['ref'],
  { panels, inputMode, composerText, scrollToEnd }: ComposerHandleOptions,
): void {
  useImperativeHandle(ref, () => ({
    closeStickerPicker() {
      if (panels.visiblePanel === 'sticker') panels.close();
    },
    closeImageMenu() {
      if (panels.visiblePanel === 'action') panels.close();
    },
    focusInput() {
      // Called when the user has chosen a message to quote. In voice mode, there is no text field,
      // so `focusSoon` does nothing. The quote is sent with the next message, such as a recording.
      panels.closeBehindKeyboard();
      composerText.focusSoon();
      scrollToEnd();
    },
    insertText(text) {
      // In voice mode, the text field mounts only now. It must take the focus immediately, because
      // browsers open the keyboard only during a press. `focusSoon` is too late for that.
      inputMode.showTextField({ shouldFocus: inputMode.isVoice });
      composerText.insert(text);
      panels.closeBehindKeyboard();
      composerText.focusSoon();
    },
  }));
}
