import { useCallback } from 'react';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact, NudgeMessageContent } from '@/model';
import type { GroupAnalyticsInfo } from '../../message/MessageContext';
import { MessageItem, type MessageItemProps } from '../../message/MessageItem';
import { useMemoizedContactForMessageRows } from '../../message/useMemoizedContactForMessageRows';
import { GroupHintMessage } from './GroupHintMessage';
import { getRoleShownAsMessageSender } from './getRoleShownAsMessageSender';
import { queueMentionForComposer } from './pendingMention';

interface GroupMessageRowProps extends MessageItemProps {
  /** The id of the group's conversation. */
  cid: string;
  groupInfo: GroupAnalyticsInfo;
  onNudgeMember: (nudge: NudgeMessageContent, member: Contact) => void;
}

/**
 * The row of a message in a group. Shows the member who has sent the message. A double press on the
 * member's avatar nudges the member, and a long press mentions the member.
 */
export function GroupMessageRow({
  onNudgeMember,
  showTimeMsg,
  showUnreadDivider,
  ...props
}: GroupMessageRowProps) {
  const { message, cid } = props;
  const roles = useAtomValue(contactsAtom);
  const contact = useMemoizedContactForMessageRows(
    getRoleShownAsMessageSender(message, roles, cid),
  );
  const nudgeMember = useCallback(
    (content: NudgeMessageContent) => {
      if (contact) onNudgeMember(content, contact);
    },
    [contact, onNudgeMember],
  );
  const isFromMember = message.role === 'assistant';
  const isNotice = message.role === 'system';
  return (
    <MessageItem
      {...props}
      contact={contact}
      handleSendTap={isFromMember ? nudgeMember : undefined}
      onMentionContact={isFromMember ? addMentionToComposer : undefined}
      canFavoriteMessage={alwaysFalse}
      hideReadStatus
      showTimeMsg={showTimeMsg && !isNotice}
      showUnreadDivider={showUnreadDivider && !isNotice}
      systemContent={NOTICE}
    />
  );
}

const NOTICE = <GroupHintMessage />;

const alwaysFalse = () => false;

function addMentionToComposer({ id, name }: Contact): void {
  if (name) queueMentionForComposer([{ id, name }]);
}
