import { View } from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { MessageRecalledByUser, QuotedMessage } from '@/model';
import { ThemedText } from '@/ui/kit';
import { useThemeContext } from '@/ui/theme';
import { Picture } from '../content/Picture';
import { Sticker } from '../content/Sticker';
import { useImageLoadState } from '../content/useImageLoadState';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { MsgTag } from '../receipt/MsgTag';
import { EmbeddedReadReceiptTag, useReadReceiptTags } from '../receipt/readReceipts';
import { useReadReceiptLabelProps } from '../receipt/useReadReceiptLabelProps';
import { useDeleteVoiceMessage, VoiceMessagePlayer } from '../voice';
import { getRecalledTextBubbleStyle } from './recalledStyle';
import { UserMessageRow } from './UserMessageRow';
import { RecalledTextMessage } from './SelfTextMessage';

type RecalledMessageContent = MessageRecalledByUser['originalPayload'];
type PayloadOf<Type extends RecalledMessageContent['type']> = Extract<
  RecalledMessageContent,
  { type: Type }
>;

// Recalled messages can contain a quote, but their type lacks the field `quotedMessage`. So this
// needs a cast.
const getQuote = (payload: RecalledMessageContent) =>
  (payload as { quotedMessage?: QuotedMessage }).quotedMessage;

interface RecalledMessageRowProps {
  payload: RecalledMessageContent;
  children: React.ReactNode;
  note?: React.ReactNode;
}

function RecalledMessageRow({ payload, children, note }: RecalledMessageRowProps) {
  const onDelete = useDeleteVoiceMessage(payload.type === 'user_voice' ? payload.url : undefined);
  return (
    <UserMessageRow quotedMessage={getQuote(payload)} tag={<MsgTag right recalled />} note={note}>
      <MessageContextMenu onDelete={onDelete}>{children}</MessageContextMenu>
    </UserMessageRow>
  );
}

/**
 * Shows "recalled" instead of the read receipt inside the bubble. Renders nothing if the chat's
 * style shows read receipts beside the bubble.
 */
const RecalledLabel = ({ className }: { className?: string }) => (
  <EmbeddedReadReceiptTag
    containerClassName={cn('rounded bg-white px-1 py-0.5', className)}
    {...useReadReceiptLabelProps()}
    recalled
    sender="user"
    color="#9D9D9D"
  />
);

function RecalledImage({ payload }: { payload: PayloadOf<'user_image'> }) {
  const { t } = useTranslation();
  const { url, hasFailed, markAsFailed } = useImageLoadState(payload);
  const note = hasFailed ? (
    <ThemedText type="sm" className="mr-[38px] mt-1 text-right text-text/70">
      {t('图片加载失败')}
    </ThemedText>
  ) : null;
  return (
    <RecalledMessageRow payload={payload} note={note}>
      <Picture url={url} onFail={markAsFailed}>
        <RecalledLabel className="absolute bottom-2 right-2" />
      </Picture>
    </RecalledMessageRow>
  );
}

/** A player for a recalled recording. The button is disabled if the audio file is missing. */
function RecalledVoice({ url, duration }: PayloadOf<'user_voice'>) {
  const { colorScheme } = useThemeContext();
  const colors = getRecalledTextBubbleStyle(colorScheme);
  const { embeddedTag } = useReadReceiptTags({
    ...useReadReceiptLabelProps(),
    recalled: true,
    sender: 'user',
    color: colors.textColor,
  });
  return (
    <VoiceMessagePlayer
      isUser
      url={url}
      duration={duration}
      disabled={!url}
      embeddedReadReceipt={embeddedTag}
      fixedColors={colors}
    />
  );
}

/** A message that the user has recalled. Only the user can still see its content. */
export function RecalledSelfMessage({ statement }: { statement: MessageRecalledByUser }) {
  const payload = statement.originalPayload;
  switch (payload?.type) {
    case 'text':
      return <RecalledTextMessage content={payload.content} quotedMessage={getQuote(payload)} />;
    case 'sticker':
      return (
        <RecalledMessageRow payload={payload}>
          <View className="items-end gap-1">
            <Sticker sticker={payload} />
            <RecalledLabel />
          </View>
        </RecalledMessageRow>
      );
    case 'user_image':
      return <RecalledImage payload={payload} />;
    case 'user_voice':
      return (
        <RecalledMessageRow payload={payload}>
          <RecalledVoice {...payload} />
        </RecalledMessageRow>
      );
    default:
      return null;
  }
}
