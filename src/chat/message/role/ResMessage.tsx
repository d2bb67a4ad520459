import { memo, type ReactNode } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import {
  callHandlerForMessageKind,
  type LocalMessage,
  type MessageKindHandlers,
  type ParsedMessageContent,
} from '@/model';
import { addSpaceBeforeNudgeSuffix } from '@/roles/unread';
import { useMessageActions } from '../actions/useMessageActions';
import { StickerWithReadReceipt } from '../content/StickerWithReadReceipt';
import { StatusMsg } from '../frames/StatusMsg';
import { useMessageContext } from '../MessageContext';
import { VoiceMessage } from '../voice';
import { MessageRecalledByRoleNotice } from './MessageRecalledByRoleNotice';
import { RoleBubble } from './RoleBubble';
import {
  RoleGiftMessage,
  RoleMoneyTransferMessage,
  RoleRedPacketMessage,
} from './RoleMoneyMessages';
import { RoleTextMessage } from './RoleTextMessage';

interface ResMessageProps {
  action: ParsedMessageContent;
  error?: boolean;
  name?: string;
}

interface RoleMessageRendererProps {
  message: LocalMessage;
  error?: boolean;
  /** The role's name, or a translated placeholder if the name is unknown. */
  name: string;
}

function RoleNudgedUserNotice({ name, suffix }: { name: string; suffix?: string }) {
  const { t } = useTranslation();
  return (
    <StatusMsg
      content={t('{{name}}拍了拍我{{suffix}}', { name, suffix: addSpaceBeforeNudgeSuffix(suffix) })}
    />
  );
}

function StickerBubble({ children }: { children: ReactNode }) {
  const { onDelete, onQuote } = useMessageActions();
  return (
    <RoleBubble onDelete={onDelete} onQuote={onQuote}>
      {children}
    </RoleBubble>
  );
}

const renderNothing = () => null;

const ROLE_MESSAGE_RENDERERS: MessageKindHandlers<ReactNode, [view: RoleMessageRendererProps]> = {
  text: ({ content = '' }, { error }) => <RoleTextMessage content={content} error={error} />,
  voice_message: (action, { message: { id, createdAt } }) => (
    <VoiceMessage action={action} id={id} createdAt={createdAt} />
  ),
  sticker: (action) => (
    <StickerBubble>
      <StickerWithReadReceipt sticker={action} sender="role" />
    </StickerBubble>
  ),
  transfer: ({ id }) => <RoleMoneyTransferMessage transferId={id} />,
  red_packet: (action) => <RoleRedPacketMessage redPacket={action} />,
  gift: (action) => <RoleGiftMessage action={action} />,
  tap: ({ suffix }, { name }) => <RoleNudgedUserNotice name={name} suffix={suffix} />,
  pat_user: ({ suffix }, { name }) => <RoleNudgedUserNotice name={name} suffix={suffix} />,
  recalled_message: ({ source }, { name }) =>
    source === 'assistant_generated' ? <MessageRecalledByRoleNotice name={name} /> : null,
  call_record: renderNothing,
  user_image: renderNothing,
  user_voice: renderNothing,
  group_hint: renderNothing,
};

/** The content of a message from a role. "Res" stands for "response". */
export const ResMessage = memo(function ResMessage({ action, error, name }: ResMessageProps) {
  const { t } = useTranslation();
  const { message } = useMessageContext();
  return callHandlerForMessageKind(ROLE_MESSAGE_RENDERERS, action, {
    message,
    error,
    name: name || t('对方'),
  });
});
