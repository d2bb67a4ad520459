import { memo, useMemo, type ReactNode } from 'react';
import { parseUserRecalledMessageAction } from '@/ai';
import { useTranslation } from '@/core/i18n/useTranslation';
import {
  applyKindHandler,
  parseMessageContent,
  type KindHandlers,
  type LocalMessage,
  type PatUserAction,
} from '@/model';
import { formatNudgeSuffix } from '@/roles/unread';
import { StatusMsg } from '../frames/StatusMsg';
import { useMessageContext } from '../MessageContext';
import { VoiceMessage } from '../voice';
import { RecalledSelfMessage } from './RecalledSelfMessage';
import { RedPacketNotice } from './RedPacketNotice';
import { SelfCallMessage } from './SelfCallMessage';
import { SelfGiftMessage } from './SelfGiftMessage';
import { SelfImageMessage } from './SelfImageMessage';
import { SelfRow } from './SelfRow';
import { SelfStickerMessage } from './SelfStickerMessage';
import { SelfTextMessage } from './SelfTextMessage';
import { SelfTransferMessage } from './SelfTransferMessage';

function SelfNudge({ suffix }: Pick<PatUserAction, 'suffix'>) {
  const { t } = useTranslation();
  const name = useMessageContext().contact?.name || t('对方');
  return (
    <StatusMsg
      content={t('我拍了拍"{{name}}"{{suffix}}', { name, suffix: formatNudgeSuffix(suffix) })}
    />
  );
}

/** Renders the stored content as text. Used for message types that users cannot send. */
const renderStoredContent = (_: unknown, { content }: LocalMessage) => (
  <SelfTextMessage content={content} />
);

const USER_MESSAGE_RENDERERS: KindHandlers<ReactNode, [message: LocalMessage]> = {
  text: ({ content = '', quotedMessage }) => (
    <SelfTextMessage content={content} quotedMessage={quotedMessage} />
  ),
  sticker: (action) => <SelfStickerMessage action={action} />,
  user_image: (action) => <SelfImageMessage action={action} />,
  user_voice: (action, { id, createdAt }) => (
    <SelfRow quotedMessage={action.quotedMessage}>
      <VoiceMessage action={action} id={id} createdAt={createdAt} />
    </SelfRow>
  ),
  transfer: () => <SelfTransferMessage />,
  gift: (action) => <SelfGiftMessage action={action} />,
  call_record: (action) => <SelfCallMessage action={action} />,
  tap: ({ suffix }) => <SelfNudge suffix={suffix} />,
  red_packet: () => <RedPacketNotice />,
  recalled_message: renderStoredContent,
  voice_message: renderStoredContent,
  pat_user: renderStoredContent,
  group_hint: renderStoredContent,
};

/** The content of a message from the user, depending on the message type. */
export const SelfMessage = memo(function SelfMessage() {
  const { message } = useMessageContext();
  const recalled = useMemo(() => parseUserRecalledMessageAction(message), [message]);
  const action = useMemo(() => parseMessageContent(message.content), [message.content]);
  if (recalled) return <RecalledSelfMessage statement={recalled} />;
  return (
    applyKindHandler(USER_MESSAGE_RENDERERS, action, message) ??
    renderStoredContent(action, message)
  );
});
