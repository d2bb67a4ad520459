import { atom } from 'jotai';
import { useImperativeHandle, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { useActionTiles } from '../actions/actionTiles';
import { useComposerText } from '../field/useComposerText';
import { useReplyAfterTyping } from '../field/useReplyAfterTyping';
import { useComposerPanels } from '../panels/useComposerPanels';
import type { ChatBarProps } from '../types';
import type { ComposerState } from './ComposerState';
import { useComposerBottomPadding } from './useComposerBottomPadding';
import { useInputMode } from './useInputMode';
import { useIsKeyboardOpen } from './useIsKeyboardOpen';
import { useSendActions } from './useSendActions';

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
export function useComposer({ ref, trackContext = {}, ...props }: ChatBarProps): ComposerState {
  const { chatId, renderActionMenu, handleSendSticker, handleSendRecognition } = props;
  const { t } = useTranslation();
  const [ownDraft] = useState(() => atom(''));
  const draft = props.draft ?? ownDraft;
  const isBlocked = Boolean(props.blockedByUser || props.chatBlocked);

  const inputMode = useInputMode(handleSendRecognition !== undefined);
  const { isVoice } = inputMode;
  const isKeyboardOpen = useIsKeyboardOpen();
  const bottomPadding = useComposerBottomPadding();
  const actionTiles = useActionTiles(chatId, props.handleSendImage !== undefined);

  const restartReplyTimer = useReplyAfterTyping(props.handleGenerate);
  const composerText = useComposerText({
    draft,
    mentions: props.mentions,
    onWrite: restartReplyTimer,
  });
  const sending = useSendActions({ chat: props, composerText, restartReplyTimer, trackContext });
  const { panels, ...panelControls } = useComposerPanels({
    field: composerText.field,
    bottomPadding,
    trackContext,
    onOpen() {
      const notifyScreen = props.onPanelOpen ?? props.onFocus;
      notifyScreen();
      inputMode.showTextField({ shouldFocus: false });
    },
  });

  const switchInputMode = () => {
    if (isVoice) {
      inputMode.showTextField({ shouldFocus: true });
    } else {
      inputMode.showVoiceButton();
      panels.close();
    }
  };

  useImperativeHandle(ref, () => ({
    closeStickerPicker() {
      if (panels.visiblePanel === 'sticker') panels.close();
    },
    closeImageMenu() {
      if (panels.visiblePanel === 'action') panels.close();
    },
    focusInput() {
      panels.closeBehindKeyboard();
      composerText.focusSoon();
      props.onFocus();
    },
    insertText(text) {
      inputMode.showTextField({ shouldFocus: isVoice });
      panels.closeBehindKeyboard();
      composerText.insert(text);
      composerText.focusSoon();
    },
  }));

  const hasActions = renderActionMenu !== undefined || actionTiles.length > 0;
  // These callbacks never change their identity, so the memoized controls do not re-render when the
  // role or the text changes.
  const controlHandlers = useStableCallbacks({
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
      props.onFocus();
    },
    onBlur() {
      const isReplacedByPanel = panelControls.handleBlur();
      if (!isReplacedByPanel) props.onBlur?.();
    },
  });

  return {
    ...controlHandlers,
    chatId,
    draft,
    textFieldProps: {
      ...textFieldHandlers,
      ref: composerText.field,
      draft,
      onMentionTrigger: props.onMentionTrigger,
      selection: composerText.selection,
      autoFocus: inputMode.shouldAutoFocus,
      placeholder: t(getPlaceholderKey(props)),
    },

    isBlocked,
    blockedStatusText: props.blockedStatusText,
    quotedMessage: props.quotedMessage ?? undefined,
    onClearQuote: props.onClearQuote,

    isVoice,
    sendVoice: sending.sendVoice,
    voiceHint: inputMode.voiceHint,
    setVoiceHint: inputMode.setVoiceHint,

    panels,
    sendSticker: sending.sendSticker,
    actionTiles,
    renderActionMenu,
    hasActionDot: !renderActionMenu && actionTiles.some(({ showsRedDot }) => showsRedDot),
    sendImage(uri) {
      sending.sendImage(uri);
      panels.close();
    },

    bottomPadding,
    hasModelPill: !isKeyboardOpen && !isVoice && !panels.visiblePanel,
  };
}
