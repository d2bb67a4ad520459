import { atom } from 'jotai';
import { useMemo } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { showVoiceTextAtom, store, useAtomValue } from '@/core/state';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useRowActions } from '../actions/useRowActions';
import { MessageBubble } from '../bubble/MessageBubble';
import { useTextColor } from '../bubble/useTextColor';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { useReadReceiptTags } from '../receipt/readReceipts';
import { useReceiptFacts } from '../receipt/useReceiptFacts';
import { readVoice, type VoiceAction } from './readVoice';
import { useDeleteVoice } from './useDeleteVoice';
import { useVoiceSound } from './useVoiceSound';
import { VoiceMessagePlayer } from './VoiceMessagePlayer';
import { VoiceTranscript } from './VoiceTranscript';

interface VoiceMessageProps {
  m: VoiceAction;
  id: string;
  createdAt: number;
}

const showText = (id: string) => store.set(showVoiceTextAtom, (ids) => [...ids, id]);
const hideText = (id: string) =>
  store.set(showVoiceTextAtom, (ids) => ids.filter((other) => other !== id));

/** Follows one message, so that the other rows are not drawn again for it. */
function useIsTextShown(id: string): boolean {
  return useAtomValue(useMemo(() => atom((get) => get(showVoiceTextAtom).includes(id)), [id]));
}

/** What the menu of the bubble offers, and of the words below it. */
function useVoiceActions(m: VoiceAction, text: string) {
  const { contact } = useMessageContext();
  const { isFailed, isProcessing, path } = readVoice(m);
  const { messageId, onRecall, onRetry, onQuote } = useRowActions();
  const onDelete = useDeleteVoice(m.url);
  const onToggleFavorite = useFavoriteToggle(m.type, text, {
    duration: m.duration,
    audioUrl: path ? QINIU_MEDIA_URLS + path.replace(/^\/+/, '') : m.url,
    voiceId: contact?.voice?.voiceId,
  });
  return {
    messageId,
    onDelete,
    onRecall,
    onRetry: isFailed || isProcessing ? undefined : onRetry,
    onQuote,
    onToggleFavorite,
  };
}

function VoiceRow({ m, id, createdAt }: VoiceMessageProps) {
  const { t } = useTranslation();
  const { onRetryRecognition } = useMessageContext();
  const { isUser, isProcessing, isFailed, isQuotable, text } = readVoice(m);
  const words = text || t('（未识别到文字）');
  const sender = isUser ? 'user' : 'role';
  const { hasFailed, tryAgain } = useVoiceSound(m, id);
  const { onRecall, onQuote, ...actions } = useVoiceActions(m, words);
  const isTextShown = useIsTextShown(id);
  const color = useTextColor(sender);
  const { embeddedTag } = useReadReceiptTags({ ...useReceiptFacts(), createdAt, sender, color });

  const recognizeAgain = onRetryRecognition && (() => onRetryRecognition(id, 'user_voice'));
  const tag = (
    <MsgTag
      right={isUser}
      hasError={isFailed || hasFailed}
      onErrorPress={isUser ? recognizeAgain : tryAgain}
    />
  );
  return (
    <View className={cn('shrink gap-1', isUser ? 'items-end' : 'items-start')}>
      <View className="flex-row items-center gap-2">
        {isUser ? tag : null}
        <MessageContextMenu
          {...actions}
          messageType={m.type}
          onRecall={isUser ? onRecall : undefined}
          onQuote={isQuotable ? onQuote : undefined}
          onShowVoiceText={isFailed || isProcessing ? undefined : () => showText(id)}
          onHideVoiceText={isTextShown ? () => hideText(id) : undefined}
        >
          <MessageBubble sender={sender}>
            <VoiceMessagePlayer
              noFrame
              url={m.url}
              duration={m.duration}
              isUser={isUser}
              isUserVoiceProcessing={isProcessing}
              hasFailed={hasFailed}
              embeddedReadReceipt={embeddedTag}
              onPressSilent={isUser ? undefined : tryAgain}
            />
          </MessageBubble>
        </MessageContextMenu>
        {isUser ? null : tag}
      </View>
      {isTextShown ? <VoiceTranscript m={m} words={words} actions={actions} /> : null}
    </View>
  );
}

/** A voice message with its state and, when the user wants them, its words. */
export const VoiceMessage = (props: VoiceMessageProps) => (
  // The list gives a row that scrolls away to another message.
  <VoiceRow key={props.id} {...props} />
);
