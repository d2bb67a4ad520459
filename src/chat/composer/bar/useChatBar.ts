import { atom } from 'jotai';
import { useImperativeHandle, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { StickerItem } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import type { UserVoiceAction } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { checkEasterEgg } from '../../easter-eggs/checkEasterEgg';
import { useActionTiles } from '../actions/actionTiles';
import { useComposerText } from '../field/useComposerText';
import { useSendText } from '../field/useSendText';
import { useReplyAfterTyping } from '../field/useReplyAfterTyping';
import { usePanels, type PanelKind } from '../panels/usePanels';
import type { ChatBarProps } from '../types';
import type { ChatBarModel } from './ChatBarModel';
import { useComposerBottomPadding } from './useComposerBottomPadding';
import { useInputMode } from './useInputMode';
import { useIsKeyboardOpen } from './useIsKeyboardOpen';

/**
 * The minimum time between two stickers, in milliseconds. A faster second press counts as an
 * accidental double press.
 */
const MIN_STICKER_INTERVAL_MS = 400;
/** How long the composer takes to shrink after its quote is removed, in milliseconds. */
const QUOTE_REMOVAL_MS = 320;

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

  const restartReplyTimer = useReplyAfterTyping(props);
  const composerText = useComposerText({ ...props, draft, onWrite: restartReplyTimer });
  /**
   * Whether the text field is losing its focus because a panel opens. In that case, `onBlur` is not
   * called.
   */
  const isPanelClosingKeyboard = useRef(false);
  const panels = usePanels(bottomPadding, () => {
    const field = composerText.field.current;
    isPanelClosingKeyboard.current = field?.isFocused() ?? false;
    field?.blur();
  });

  /**
   * Clears the quote. Also scrolls to the end of the chat, now and after the composer has shrunk.
   */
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

  const lastStickerAt = useRef(-Infinity);
  const sendSticker = (sticker: StickerItem) => {
    const now = performance.now();
    if (now - lastStickerAt.current < MIN_STICKER_INTERVAL_MS) return;
    lastStickerAt.current = now;
    handleSendSticker?.(sticker, quotedMessage);
    clearSentQuote();
    restartReplyTimer();
  };

  const sendImage = (uri: string) => {
    handleSendImage?.(uri, quotedMessage);
    clearSentQuote();
    panels.close();
  };

  const sendVoice = async (action: UserVoiceAction) => {
    const result = await handleSendRecognition?.({ ...action, quotedMessage });
    if (result !== false) clearSentQuote();
  };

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

  // These callbacks never change their identity, so the memoized controls do not re-render when the
  // role or the text changes.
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
      placeholder: t(getPlaceholderKey(props)),
    },

    isBlocked,
    blockedStatusText: props.blockedStatusText,
    quotedMessage,
    onClearQuote: props.onClearQuote,

    isVoice,
    sendVoice,
    voiceHint: inputMode.voiceHint,
    setVoiceHint: inputMode.setVoiceHint,

    panels,
    sendSticker,
    actionTiles,
    renderActionMenu,
    hasActionDot: !renderActionMenu && actionTiles.some(({ showsRedDot }) => showsRedDot),
    sendImage,

    bottomPadding,
    hasModelPill: !isKeyboardOpen && !isVoice && !panels.visiblePanel,
  };
}
