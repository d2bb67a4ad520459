import { atom } from 'jotai';
import { useImperativeHandle, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { useActionMenuItems } from '../actions/actionTiles';
import type { DraftFieldProps } from '../field/DraftField';
import { useComposerText, type ComposerText } from '../field/useComposerText';
import { useRequestReplyAfterTyping } from '../field/useRequestReplyAfterTyping';
import { useSendTopicWhenChosen } from '../field/useSendText';
import { useComposerPanels } from '../panels/useComposerPanels';
import type { ComposerPanelControls } from '../panels/useComposerPanelControls';
import type { ChatBarProps } from '../types';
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

interface ExposedComposerParts {
  panels: ComposerPanelControls;
  inputMode: ReturnType<typeof useComposerInputMode>;
  composerText: ComposerText;
  scrollToEnd: () => void;
}

/** Sets `ref` to the functions with which the screen controls its composer. */
function useExposeComposerFunctions(
  ref: ChatBarProps['ref'],
  { panels, inputMode, composerText, scrollToEnd }: ExposedComposerParts,
): void {
  const openKeyboard = () => {
    panels.closeBehindKeyboard();
    composerText.focusSoon();
  };
  useImperativeHandle(ref, () => ({
    closeStickerPicker() {
      if (panels.visiblePanel === 'sticker') panels.close();
    },
    closeImageMenu() {
      if (panels.visiblePanel === 'action') panels.close();
    },
    focusInput() {
      // Called when the user has chosen a message to quote. In voice mode, there is no text field,
      // so the keyboard stays closed, and the user can quote the message in a recording.
      openKeyboard();
      scrollToEnd();
    },
    insertText(text) {
      inputMode.showTextField({ shouldFocus: inputMode.isVoice });
      composerText.insert(text);
      openKeyboard();
    },
  }));
}

/**
 * Returns the state of the composer and the callbacks for its controls. Connects the text field,
 * the panels, and the switch between text and voice.
 */
export function useComposer({ ref, trackContext = {}, ...props }: ChatBarProps): ComposerState {
  const { chatId, renderActionMenu, handleSendSticker, handleSendRecognition } = props;
  // The screen scrolls to the end of the chat when the text field gets the focus or a panel opens.
  const { onFocus: scrollToEnd, onPanelOpen = scrollToEnd } = props;
  const { t } = useTranslation();
  const [ownDraft] = useState(() => atom(''));
  const draft = props.draft ?? ownDraft;
  const isBlocked = Boolean(props.blockedByUser || props.chatBlocked);

  const inputMode = useComposerInputMode(handleSendRecognition !== undefined);
  const { isVoice } = inputMode;
  const isKeyboardOpen = useIsKeyboardOpen();
  const bottomPadding = useComposerBottomPadding();
  const actionTiles = useActionMenuItems(chatId, props.handleSendImage !== undefined);

  const restartReplyTimer = useRequestReplyAfterTyping(props.handleGenerate);
  const composerText = useComposerText({
    draft,
    mentions: props.mentions,
    onKeystroke: restartReplyTimer,
  });
  const sending = useSendFunctions({
    chat: props,
    composerText,
    scrollToEnd,
    restartReplyTimer,
    trackContext,
  });
  useSendTopicWhenChosen(sending.sendTopic);
  const { panels, ...panelControls } = useComposerPanels({
    field: composerText.field,
    bottomPadding,
    trackContext,
    onOpen() {
      onPanelOpen();
      inputMode.showTextField({ shouldFocus: false });
    },
    onBlur: props.onBlur,
  });
  useExposeComposerFunctions(ref, { panels, inputMode, composerText, scrollToEnd });

  const switchInputMode = () => {
    if (isVoice) {
      inputMode.showTextField({ shouldFocus: true });
    } else {
      inputMode.showVoiceButton();
      panels.close();
    }
  };

  const hasActions = renderActionMenu !== undefined || actionTiles.length > 0;
  // These callbacks never change their identity, so the memoized controls do not re-render when the
  // role or the text changes.
  const controls = useStableCallbacks({
    send: sending.sendDraft,
    addParentheses() {
      sensorTrack.click('add_emote_click');
      composerText.field.current?.focus();
      composerText.insert('（）', 1);
    },
    switchInputMode: handleSendRecognition ? switchInputMode : undefined,
    toggleStickers: handleSendSticker ? panelControls.toggleStickers : undefined,
    toggleActions: hasActions ? panelControls.toggleActions : undefined,
  });
  const textFieldHandlers = useStableCallbacks({
    onChangeText: composerText.change,
    onMoveCursor: composerText.moveCursor,
    onSubmit: sending.sendDraft,
    onFocus() {
      if (isBlocked) return;
      panels.closeBehindKeyboard();
      scrollToEnd();
    },
    onBlur: panelControls.handleFieldBlur,
  });
  const textFieldProps: DraftFieldProps = {
    ...textFieldHandlers,
    ref: composerText.field,
    draft,
    onMentionTrigger: props.onMentionTrigger,
    selection: composerText.selection,
    autoFocus: inputMode.shouldAutoFocus,
    placeholder: t(getPlaceholderKey(props)),
  };

  return {
    chatId,
    draft,
    textFieldProps,
    addParentheses: controls.addParentheses,
    send: controls.send,

    isBlocked,
    blockedStatusText: props.blockedStatusText,
    quotedMessage: props.quotedMessage ?? undefined,
    onClearQuote: props.onClearQuote,

    isVoice,
    switchInputMode: controls.switchInputMode,
    sendVoice: sending.sendVoice,
    voiceHint: inputMode.voiceHint,
    setVoiceHint: inputMode.setVoiceHint,

    panels,
    toggleStickers: controls.toggleStickers,
    sendSticker: sending.sendSticker,
    toggleActions: controls.toggleActions,
    actionMenuItems: actionTiles,
    renderActionMenu,
    hasActionDot: !renderActionMenu && actionTiles.some(({ showsRedDot }) => showsRedDot),
    sendImage(uri) {
      sending.sendImage(uri);
      panels.close();
    },

    bottomPadding,
    hasAiModelButton: !isKeyboardOpen && !isVoice && !panels.visiblePanel,
  };
}
