import { atom } from 'jotai';
import { useImperativeHandle, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { StickerItem } from '@/ai/stickers';
import { sensorTrack } from '@/core/analytics';
import { inputModeAtom, useAtom } from '@/core/state';
import type { UserVoiceAction } from '@/model';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import { checkEasterEgg } from '../../easter-eggs/checkEasterEgg';
import { useActionTiles } from '../actions/useActionTiles';
import { useComposerText } from '../field/useComposerText';
import { useSendText } from '../field/useSendText';
import { useTypingPause } from '../field/useTypingPause';
import { usePanels, type PanelKind } from '../panels/usePanels';
import type { ChatBarProps } from '../types';
import type { VoiceWarningInfo } from '../voice';
import { useBottomSpace } from './useBottomSpace';
import { useIsKeyboardOpen } from './useIsKeyboardOpen';

const STICKER_PAUSE_MS = 400;
/** By then the composer has its new height. */
const QUOTE_GONE_MS = 320;

/** What the composer knows and does, whatever it looks like. */
export function useChatBar({ ref, ...props }: ChatBarProps) {
  const { chatId, quotedMessage, trackContext = {} } = props;
  const { handleSendSticker, handleSendImage, handleSendRecognition, renderActionMenu } = props;
  const { t } = useTranslation();
  const [ownDraft] = useState(() => atom(''));
  const draft = props.draft ?? ownDraft;
  const isBlocked = Boolean(props.blockedByUser || props.chatBlocked);

  const [inputMode, setInputMode] = useAtom(inputModeAtom);
  const isVoice = inputMode === 'voice' && Boolean(handleSendRecognition);
  const [voiceHint, setVoiceHint] = useState<VoiceWarningInfo | null>(null);
  /** The text field has just come back because the user wants to write. */
  const [wantsField, setWantsField] = useState(false);

  const isKeyboardOpen = useIsKeyboardOpen();
  const bottomSpace = useBottomSpace();
  const tiles = useActionTiles(chatId, Boolean(handleSendImage));

  const noteWriting = useTypingPause(props);
  const writing = useComposerText({ ...props, draft, onWrite: noteWriting });
  const isBlurByPanel = useRef(false);
  const panels = usePanels(bottomSpace, () => {
    const field = writing.field.current;
    isBlurByPanel.current = Boolean(field?.isFocused());
    field?.blur();
  });
  const lastStickerAt = useRef(-Infinity);

  /** What is quoted goes with the message, and the composer gets lower. */
  const letQuoteGo = () => {
    if (quotedMessage) {
      requestAnimationFrame(() => props.onFocus());
      setTimeout(() => props.onFocus(), QUOTE_GONE_MS);
    }
    props.onClearQuote?.();
  };
  const send = useSendText({
    ...props,
    writing,
    async onSent(text, answer) {
      letQuoteGo();
      if (props.hasPassed && !(await props.hasPassed(answer))) return;
      requestAnimationFrame(() => checkEasterEgg(text, props.onEasterEggTrigger, trackContext));
    },
  });

  const writeText = () => {
    setInputMode('text');
    setVoiceHint(null);
  };

  const togglePanel = (kind: PanelKind) => {
    if (panels.requested === kind) {
      panels.close();
      return;
    }
    (props.onPanelOpen ?? props.onFocus)();
    writeText();
    panels.show(kind);
  };

  const closePanel = (kind: PanelKind) => {
    if (panels.mounted === kind) panels.close();
  };

  useImperativeHandle(ref, () => ({
    closeStickerPicker: () => closePanel('sticker'),
    closeImageMenu: () => closePanel('action'),
    focusInput() {
      panels.giveWay();
      writing.focusSoon();
      props.onFocus();
    },
    insertText(inserted) {
      setWantsField(isVoice);
      writeText();
      panels.giveWay();
      writing.insert(inserted);
      writing.focusSoon();
    },
  }));

  const placeholder = () => {
    if (props.chatBlocked) return t('当前角色暂不可聊天');
    return props.blockedByUser ? t('如需继续对话，可将对方移出黑名单') : t('输入消息...');
  };

  /** The same ones for every role and text, so that no control is drawn again for them. */
  const handlers = useSteadyHandlers({
    send,
    switchMode:
      handleSendRecognition &&
      (() => {
        setVoiceHint(null);
        setWantsField(isVoice);
        setInputMode(isVoice ? 'text' : 'voice');
        if (!isVoice) panels.close();
      }),
    addParentheses() {
      sensorTrack.click('add_emote_click');
      writing.field.current?.focus();
      writing.insert('（）', 1);
    },
    toggleStickers:
      handleSendSticker &&
      (() => {
        togglePanel('sticker');
        sensorTrack.click('chat_emoji_click', trackContext);
      }),
    toggleActions:
      renderActionMenu || tiles.length > 0
        ? () => {
            if (panels.requested !== 'action') sensorTrack.click('chat_menu_click', trackContext);
            togglePanel('action');
          }
        : undefined,
  });
  const fieldHandlers = useSteadyHandlers({
    onChangeText: writing.change,
    onMoveCursor: writing.moveCursor,
    onSubmit: send,
    onFocus() {
      if (isBlocked) return;
      panels.giveWay();
      props.onFocus();
    },
    onBlur() {
      if (!isBlurByPanel.current) props.onBlur?.();
      isBlurByPanel.current = false;
    },
  });

  return {
    chatId,
    draft,
    isBlocked,
    blockedStatusText: props.blockedStatusText,
    quotedMessage: quotedMessage ?? undefined,
    onClearQuote: props.onClearQuote,
    ...handlers,

    isVoice,
    voiceHint,
    setVoiceHint,
    async sendVoice(action: UserVoiceAction) {
      const answer = await handleSendRecognition?.({
        ...action,
        quotedMessage: quotedMessage ?? undefined,
      });
      if (answer !== false) letQuoteGo();
      return answer;
    },

    fieldProps: {
      ...fieldHandlers,
      ref: writing.field,
      draft,
      onMentionTrigger: props.onMentionTrigger,
      selection: writing.selection,
      autoFocus: wantsField,
      placeholder: placeholder(),
    },

    bottomSpace,
    panels,
    hasModelPill: !isKeyboardOpen && !isVoice && !panels.mounted,
    sendSticker(sticker: StickerItem) {
      const now = performance.now();
      if (now - lastStickerAt.current < STICKER_PAUSE_MS) return;
      lastStickerAt.current = now;
      handleSendSticker?.(sticker, quotedMessage ?? undefined);
      letQuoteGo();
      noteWriting();
    },

    tiles,
    renderActionMenu,
    hasActionDot: !renderActionMenu && tiles.some(({ hasDot }) => hasDot),
    sendPicture(uri: string) {
      handleSendImage?.(uri, quotedMessage ?? undefined);
      letQuoteGo();
      panels.close();
    },
  };
}

export type ChatBarModel = ReturnType<typeof useChatBar>;
