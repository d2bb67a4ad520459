import { atom } from 'jotai';
import { useImperativeHandle, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { checkEasterEgg } from '../../easter-eggs/checkEasterEgg';
import { useActionTiles } from '../actions/actionTiles';
import { useComposerText } from '../field/useComposerText';
import { useSendText } from '../field/useSendText';
import { useTypingPause } from '../field/useTypingPause';
import { usePanels, type PanelKind } from '../panels/usePanels';
import type { ChatBarProps } from '../types';
import type { ChatBarModel } from './ChatBarModel';
import { useComposerBottomPadding } from './useComposerBottomPadding';
import { useInputMode } from './useInputMode';
import { useIsKeyboardOpen } from './useIsKeyboardOpen';

const MIN_STICKER_INTERVAL_MS = 400;
/** The time after which the composer has shrunk to its height without a quote. */
const QUOTE_REMOVAL_MS = 320;

/** Holds the state of the composer, and connects its parts with the handlers of the chat. */
export function useChatBar({ ref, ...props }: ChatBarProps): ChatBarModel {
  const { chatId, trackContext = {}, renderActionMenu } = props;
  const { handleSendSticker, handleSendImage, handleSendRecognition } = props;
  const quotedMessage = props.quotedMessage ?? undefined;
  const { t } = useTranslation();
  const [ownDraft] = useState(() => atom(''));
  const draft = props.draft ?? ownDraft;
  const isBlocked = Boolean(props.blockedByUser || props.chatBlocked);

  const inputMode = useInputMode(handleSendRecognition !== undefined);
  const { isVoice } = inputMode;
  const isKeyboardOpen = useIsKeyboardOpen();
  const bottomPadding = useComposerBottomPadding();
  const actionTiles = useActionTiles(chatId, handleSendImage !== undefined);

  const restartTypingPause = useTypingPause(props);
  const composerText = useComposerText({ ...props, draft, onWrite: restartTypingPause });
  const isPanelClosingKeyboard = useRef(false);
  const panels = usePanels(bottomPadding, () => {
    const field = composerText.field.current;
    isPanelClosingKeyboard.current = field?.isFocused() ?? false;
    field?.blur();
  });
  const lastStickerAt = useRef(-Infinity);

  /** Removes the quote, and keeps the end of the chat visible while the composer shrinks. */
  const clearSentQuote = () => {
    if (quotedMessage) {
      requestAnimationFrame(() => props.onFocus());
      setTimeout(() => props.onFocus(), QUOTE_REMOVAL_MS);
    }
    props.onClearQuote?.();
  };

  const send = useSendText({
    ...props,
    composerText,
    async onSent(text, result) {
      clearSentQuote();
      const hasPassed = props.hasPassed ? await props.hasPassed(result) : true;
      if (!hasPassed) return;
      requestAnimationFrame(() => checkEasterEgg(text, props.onEasterEggTrigger, trackContext));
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

  const togglePanel = (panel: PanelKind) => {
    if (panels.openPanel === panel) {
      panels.close();
      return;
    }
    const notifyScreen = props.onPanelOpen ?? props.onFocus;
    notifyScreen();
    inputMode.showTextField({ shouldFocus: false });
    panels.show(panel);
  };

  const toggleStickers = () => {
    togglePanel('sticker');
    sensorTrack.click('chat_emoji_click', trackContext);
  };

  const toggleActions = () => {
    if (panels.openPanel !== 'action') sensorTrack.click('chat_menu_click', trackContext);
    togglePanel('action');
  };

  const closePanel = (panel: PanelKind) => {
    if (panels.visiblePanel === panel) panels.close();
  };

  useImperativeHandle(ref, () => ({
    closeStickerPicker: () => closePanel('sticker'),
    closeImageMenu: () => closePanel('action'),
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

  const getPlaceholder = () => {
    if (props.chatBlocked) return t('当前角色暂不可聊天');
    return props.blockedByUser ? t('如需继续对话，可将对方移出黑名单') : t('输入消息...');
  };

  // The controls are memoized. With steady handlers, they do not re-render for another role or
  // text.
  const controlHandlers = useStableCallbacks({
    send,
    addParentheses() {
      sensorTrack.click('add_emote_click');
      composerText.field.current?.focus();
      composerText.insert('（）', 1);
    },
    switchInputMode: handleSendRecognition ? switchInputMode : undefined,
    toggleStickers: handleSendSticker ? toggleStickers : undefined,
    toggleActions: renderActionMenu || actionTiles.length > 0 ? toggleActions : undefined,
  });
  const textFieldHandlers = useStableCallbacks({
    onChangeText: composerText.change,
    onMoveCursor: composerText.moveCursor,
    onSubmit: send,
    onFocus() {
      if (isBlocked) return;
      panels.closeBehindKeyboard();
      props.onFocus();
    },
    onBlur() {
      if (!isPanelClosingKeyboard.current) props.onBlur?.();
      isPanelClosingKeyboard.current = false;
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
      placeholder: getPlaceholder(),
    },

    isBlocked,
    blockedStatusText: props.blockedStatusText,
    quotedMessage,
    onClearQuote: props.onClearQuote,

    isVoice,
    async sendVoice(action) {
      const result = await handleSendRecognition?.({ ...action, quotedMessage });
      if (result !== false) clearSentQuote();
    },
    voiceHint: inputMode.voiceHint,
    setVoiceHint: inputMode.setVoiceHint,

    panels,
    sendSticker(sticker) {
      const now = performance.now();
      if (now - lastStickerAt.current < MIN_STICKER_INTERVAL_MS) return;
      lastStickerAt.current = now;
      handleSendSticker?.(sticker, quotedMessage);
      clearSentQuote();
      restartTypingPause();
    },
    actionTiles,
    renderActionMenu,
    hasActionDot: !renderActionMenu && actionTiles.some(({ showsRedDot }) => showsRedDot),
    sendImage(uri) {
      handleSendImage?.(uri, quotedMessage);
      clearSentQuote();
      panels.close();
    },

    bottomPadding,
    hasModelPill: !isKeyboardOpen && !isVoice && !panels.visiblePanel,
  };
}
