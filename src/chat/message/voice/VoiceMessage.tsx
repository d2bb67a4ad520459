import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getSoundUrl } from '@/core/uploads';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { MessageBubble } from '../bubble/MessageBubble';
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { useReadReceiptTags } from '../receipt/readReceipts';
import { useReadReceiptLabelProps } from '../receipt/useReadReceiptLabelProps';
import {
  getVoiceMessageDetails,
  type AnyVoiceMessageContent,
  type Voice,
} from './getVoiceMessageDetails';
import { hideTranscript, showTranscript, useIsTranscriptShown } from './transcriptVisibility';
import { useDeleteVoiceMessage } from './useDeleteVoiceMessage';
import { VoiceMessagePlayer, type VoiceAudioStatus } from './VoiceMessagePlayer';
import { useVoiceAudio } from './useVoiceAudio';
import { VoiceTranscript } from './VoiceTranscript';

interface VoiceMessageProps {
  action: AnyVoiceMessageContent;
  id: string;
  createdAt: number;
}

/**
 * Returns the menus of a voice message: one for its bubble, and a shorter one for its transcript,
 * which is in a separate bubble.
 */
function useVoiceMessageMenus({ action, id }: VoiceMessageProps, voice: Voice, transcript: string) {
  const { contact } = useMessageContext();
  const { onRecall, onRetry, onQuote } = useMessageActions();
  const onDelete = useDeleteVoiceMessage(action.url);
  const isTranscriptShown = useIsTranscriptShown(id);
  const isTranscribed = !voice.isFailed && !voice.isProcessing;
  const onToggleFavorite = useFavoriteToggle({
    type: action.type,
    content: transcript,
    duration: action.duration,
    audioUrl: voice.path ? getSoundUrl(voice.path) : action.url,
    voiceId: contact?.voice?.voiceId,
  });

  const transcriptMenu = {
    messageType: action.type,
    onDelete,
    onRetry: isTranscribed ? onRetry : undefined,
    onToggleFavorite,
  };
  const bubbleMenu = {
    ...transcriptMenu,
    onRecall: voice.isUser ? onRecall : undefined,
    onQuote: voice.isQuotable ? onQuote : undefined,
    onShowVoiceText: isTranscribed ? () => showTranscript(id) : undefined,
    onHideVoiceText: isTranscriptShown ? () => hideTranscript(id) : undefined,
  };
  return { bubbleMenu, transcriptMenu, isTranscriptShown };
}

function VoiceMessageContent(props: VoiceMessageProps) {
  const { action, id, createdAt } = props;
  const { t } = useTranslation();
  const { onRetryRecognition } = useMessageContext();
  const voice = getVoiceMessageDetails(action);
  const { isUser } = voice;
  const sender = isUser ? 'user' : 'role';
  const transcript = voice.text || t('（未识别到文字）');
  const { bubbleMenu, transcriptMenu, isTranscriptShown } = useVoiceMessageMenus(
    props,
    voice,
    transcript,
  );
  const color = useBubbleTextColor(sender);
  const { embeddedTag } = useReadReceiptTags({
    ...useReadReceiptLabelProps(),
    createdAt,
    sender,
    color,
  });

  const audio = useVoiceAudio(action, id);
  const getAudioStatus = (): VoiceAudioStatus => {
    if (audio.hasFailed) return 'failed';
    const isSpeechMissing = !isUser && !action.url && !action.duration;
    return voice.isProcessing || isSpeechMissing ? 'processing' : 'ready';
  };
  const retryRecognition = onRetryRecognition && (() => onRetryRecognition(id, 'user_voice'));
  // For recordings, an error means that the upload or the transcription has failed. For messages of
  // roles, it means that the speech could not be generated.
  const tag = isUser ? (
    <MsgTag right hasError={voice.isFailed} onErrorPress={retryRecognition} />
  ) : (
    <MsgTag right={false} hasError={audio.hasFailed} onErrorPress={audio.retry} />
  );
  return (
    <View className={cn('shrink gap-1', isUser ? 'items-end' : 'items-start')}>
      <View className="flex-row items-center gap-2">
        {isUser ? tag : null}
        <MessageContextMenu {...bubbleMenu}>
          <MessageBubble sender={sender}>
            <VoiceMessagePlayer
              isInsideBubble
              url={action.url}
              duration={action.duration}
              isUser={isUser}
              status={getAudioStatus()}
              embeddedReadReceipt={embeddedTag}
              onPressWithoutAudio={audio.retry}
            />
          </MessageBubble>
        </MessageContextMenu>
        {isUser ? null : tag}
      </View>
      {isTranscriptShown ? (
        <VoiceTranscript action={action} transcript={transcript} menu={transcriptMenu} />
      ) : null}
    </View>
  );
}

/** A voice message. If the user has opened the transcript, also shows the transcript. */
export const VoiceMessage = (props: VoiceMessageProps) => (
  // The list reuses rows for other messages. The key resets the row's state when the message
  // changes.
  <VoiceMessageContent key={props.id} {...props} />
);
