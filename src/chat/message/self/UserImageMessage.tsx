import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { MessageContentOfKind } from '@/model';
import { ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { Picture } from '../content/Picture';
import { useImageLoadState } from '../content/useImageLoadState';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { EmbeddedReadReceiptTag } from '../receipt/readReceipts';
import { MsgTag } from '../receipt/MsgTag';
import { useReadReceiptLabelProps } from '../receipt/useReadReceiptLabelProps';
import { UserMessageRow } from './UserMessageRow';

/** A layer on top of the image, which says that the image is being uploaded or is missing. */
function UploadStatusOverlay({ isProcessing }: { isProcessing: boolean }) {
  const { t } = useTranslation();
  return (
    <View
      pointerEvents="none"
      className="absolute inset-0 items-center justify-center gap-2 rounded-xl bg-black/50"
    >
      {isProcessing ? <ThemedActivityIndicator size="large" color="#ffffff" /> : null}
      <ThemedText type="md" color="#ffffff">
        {t(isProcessing ? '上传中...' : '图片不见了')}
      </ThemedText>
    </View>
  );
}

export function UserImageMessage({ action }: { action: MessageContentOfKind<'user_image'> }) {
  const { message, onRetryRecognition } = useMessageContext();
  const receiptTagProps = useReadReceiptLabelProps();
  const { url, hasFailed, markAsFailed } = useImageLoadState(action);
  const { onDelete, onRecall, onRetry, onQuote } = useMessageActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'user_image', content: message.content });

  const isProcessing = action.status === 'uploading' || action.status === 'recognizing';
  const isUploadFailed = action.status === 'failed';
  const isReady = !isProcessing && !isUploadFailed;
  const retry = onRetryRecognition && (() => onRetryRecognition(message.id, 'user_image'));
  return (
    <UserMessageRow
      isWide
      quotedMessage={action.quotedMessage}
      tag={<MsgTag right hasError={isUploadFailed} onErrorPress={retry} />}
    >
      <MessageContextMenu
        messageType="user_image"
        onDelete={onDelete}
        onRecall={isReady ? onRecall : undefined}
        onRetry={isUploadFailed ? undefined : onRetry}
        onQuote={isReady ? onQuote : undefined}
        onToggleFavorite={onToggleFavorite}
      >
        <Picture url={url} onFail={markAsFailed}>
          {isProcessing || hasFailed ? <UploadStatusOverlay isProcessing={isProcessing} /> : null}
          <EmbeddedReadReceiptTag
            containerClassName="absolute bottom-2 right-2"
            {...receiptTagProps}
            sender="user"
          />
        </Picture>
      </MessageContextMenu>
    </UserMessageRow>
  );
}
