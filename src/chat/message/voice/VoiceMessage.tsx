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
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { useReadReceiptTags } from '../receipt/readReceipts';
import { useReceiptFacts } from '../receipt/useReceiptFacts';
import { readVoice, type VoiceMessageOrRecording } from './readVoice';
import { useDeleteVoiceMessage } from './useDeleteVoiceMessage';
import { useVoiceSound } from './useVoiceSound';
import { VoiceMessagePlayer } from './VoiceMessagePlayer';
import { VoiceTranscript } from './VoiceTranscript';

interface VoiceMessageProps {
  action: VoiceMessageOrRecording;
  id: string;
  createdAt: number;
}

const showTranscript = (id: string) => store.set(showVoiceTextAtom, (ids) => [...ids, id]);
const hideTranscript = (id: string) =>
  store.set(showVoiceTextAtom, (ids) => ids.filter((other) => other !== id));

/**
 * Subscribe only to this message's state, so that the row does not re-render when another
 * transcript is opened.
 */
function useIsTranscriptShown(id: string): boolean {
  const isShownAtom = useMemo(() => atom((get) => get(showVoiceTextAtom).includes(id)), [id]);
  return useAtomValue(isShownAtom);
}

/**
 * Returns the menu actions of a voice message. The bubble and the transcript have the same menu.
 */
function useVoiceActions(action: VoiceMessageOrRecording, text: string) {
  const { contact } = useMessageContext();
  const { isFailed, isProcessing, path } = readVoice(action);
  const { messageId, onRecall, onRetry, onQuote } = useRowActions();
  const onDelete = useDeleteVoiceMessage(action.url);
  const onToggleFavorite = useFavoriteToggle(action.type, text, {
    duration: action.duration,
    audioUrl: path ? QINIU_MEDIA_URLS + path.replace(/^\/+/, '') : action.url,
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

function VoiceRow({ action, id, createdAt }: VoiceMessageProps) {
  const { t } = useTranslation();
  const { onRetryRecognition } = useMessageContext();
  const { isUser, isProcessing, isFailed, isQuotable, text } = readVoice(action);
  const transcript = text || t('（未识别到文字）');
  const sender = isUser ? 'user' : 'role';
  const { hasFailed, retry } = useVoiceSound(action, id);
  const { onRecall, onQuote, ...actions } = useVoiceActions(action, transcript);
  const isTranscriptShown = useIsTranscriptShown(id);
  const color = useBubbleTextColor(sender);
  const { embeddedTag } = useReadReceiptTags({ ...useReceiptFacts(), createdAt, sender, color });

  const retryRecognition = onRetryRecognition && (() => onRetryRecognition(id, 'user_voice'));
  const tag = (
    <MsgTag
      right={isUser}
      hasError={isFailed || hasFailed}
      onErrorPress={isUser ? retryRecognition : retry}
    />
  );
  return (
    <View className={cn('shrink gap-1', isUser ? 'items-end' : 'items-start')}>
      <View className="flex-row items-center gap-2">
        {isUser ? tag : null}
        <MessageContextMenu
          {...actions}
          messageType={action.type}
          onRecall={isUser ? onRecall : undefined}
          onQuote={isQuotable ? onQuote : undefined}
          onShowVoiceText={isFailed || isProcessing ? undefined : () => showTranscript(id)}
          onHideVoiceText={isTranscriptShown ? () => hideTranscript(id) : undefined}
        >
          <MessageBubble sender={sender}>
            <VoiceMessagePlayer
              isInsideBubble
              url={action.url}
              duration={action.duration}
              isUser={isUser}
              isUserVoiceProcessing={isProcessing}
              hasFailed={hasFailed}
              embeddedReadReceipt={embeddedTag}
              onPressWithoutSound={isUser ? undefined : retry}
            />
          </MessageBubble>
        </MessageContextMenu>
        {isUser ? null : tag}
      </View>
      {isTranscriptShown ? (
        <VoiceTranscript action={action} transcript={transcript} actions={actions} />
      ) : null}
    </View>
  );
}

/** A voice message. If the user has opened the transcript, also shows the transcript. */
export const VoiceMessage = (props: VoiceMessageProps) => (
  // The list reuses rows for other messages. The key resets the row's state when the message
  // changes.
  <VoiceRow key={props.id} {...props} />
);
