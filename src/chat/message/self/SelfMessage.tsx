import { memo, useMemo, type ReactNode } from 'react';
import { parseUserRecalledMessageAction } from '@/ai';
import { useTranslation } from '@/core/i18n/useTranslation';
import {
  callHandlerForMessageKind,
  parseMessageContent,
  type LocalMessage,
  type MessageKindHandlers,
  type NudgeMessageContent,
} from '@/model';
import { addSpaceBeforeNudgeSuffix } from '@/roles/unread';
import { StatusMsg } from '../frames/StatusMsg';
import { useMessageContext } from '../MessageContext';
import { VoiceMessage } from '../voice';
import { RecalledSelfMessage } from './RecalledSelfMessage';
import { RedPacketOpenedNotice } from './RedPacketOpenedNotice';
import { UserCallMessage } from './UserCallMessage';
import { UserGiftMessage } from './UserGiftMessage';
import { UserImageMessage } from './UserImageMessage';
import { UserMessageRow } from './UserMessageRow';
import { UserStickerMessage } from './UserStickerMessage';
import { SelfTextMessage } from './SelfTextMessage';
import { UserMoneyTransferMessage } from './UserMoneyTransferMessage';

function UserNudgedRoleNotice({ suffix }: Pick<NudgeMessageContent, 'suffix'>) {
  const { t } = useTranslation();
  const name = useMessageContext().contact?.name || t('对方');
  return (
    <StatusMsg
      content={t('我拍了拍"{{name}}"{{suffix}}', {
        name,
        suffix: addSpaceBeforeNudgeSuffix(suffix),
      })}
    />
  );
}

/**
 * Shows the stored content as text. A fallback for types of messages that only roles or the app
 * itself can send.
 */
const renderContentAsText = (_: unknown, { content }: LocalMessage) => (
  <SelfTextMessage content={content} />
);

const USER_MESSAGE_RENDERERS: MessageKindHandlers<ReactNode, [message: LocalMessage]> = {
  text: ({ content = '', quotedMessage }) => (
    <SelfTextMessage content={content} quotedMessage={quotedMessage} />
  ),
  sticker: (action) => <UserStickerMessage action={action} />,
  user_image: (action) => <UserImageMessage action={action} />,
  user_voice: (action, { id, createdAt }) => (
    <UserMessageRow quotedMessage={action.quotedMessage}>
      <VoiceMessage action={action} id={id} createdAt={createdAt} />
    </UserMessageRow>
  ),
  transfer: () => <UserMoneyTransferMessage />,
  gift: (action) => <UserGiftMessage action={action} />,
  call_record: (action) => <UserCallMessage action={action} />,
  tap: ({ suffix }) => <UserNudgedRoleNotice suffix={suffix} />,
  red_packet: () => <RedPacketOpenedNotice />,
  recalled_message: renderContentAsText,
  voice_message: renderContentAsText,
  pat_user: renderContentAsText,
  group_hint: renderContentAsText,
};

/** The content of a message from the user, depending on the message type. */
export const SelfMessage = memo(function SelfMessage() {
  const { message } = useMessageContext();
  const recalled = useMemo(() => parseUserRecalledMessageAction(message), [message]);
  const action = useMemo(() => parseMessageContent(message.content), [message.content]);
  if (recalled) return <RecalledSelfMessage statement={recalled} />;
  return (
    callHandlerForMessageKind(USER_MESSAGE_RENDERERS, action, message) ??
    renderContentAsText(action, message)
  );
});
