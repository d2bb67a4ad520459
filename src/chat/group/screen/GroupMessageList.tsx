import { useCallback, useMemo } from 'react';
import { buildGroupTrackInfo } from '@/core/analytics';
import type { ChatGroup } from '@/model';
import type { GroupHandlers } from '../../message/MessageContext';
import type { MessageItemProps } from '../../message/MessageItem';
import { MessageList } from '../../screen/list/MessageList';
import type { MessageListProps } from '../../screen/list/messageListTypes';
import { ScreenReaderReplyAnnouncer } from '../../screen/list/ScreenReaderReplyAnnouncer';
import { useUnreadDivider } from '../../screen/unread/useUnreadDivider';
import type { UseGroupChatResult } from '../session/types';
import { GroupMessageRow } from './GroupMessageRow';

interface GroupMessageListProps
  extends
    Pick<MessageListProps, 'layout' | 'targetId' | 'onQuote'>,
    Pick<GroupHandlers, 'openMenu' | 'closeMenu'> {
  group: ChatGroup;
  chat: UseGroupChatResult;
}

export function GroupMessageList({
  group: { id, cid, name, avatar },
  // Do not pass `handleSendTap` to `MessageList`, which uses it to nudge the only role of a chat.
  // In groups, each row nudges its sender.
  chat: { handleSendTap: nudgeMember, ...chat },
  openMenu,
  closeMenu,
  ...listProps
}: GroupMessageListProps) {
  const unreadDividerId = useUnreadDivider(id, chat.messages);
  const groupInfo = useMemo(() => buildGroupTrackInfo({ id, cid, name }), [id, cid, name]);
  // `MessageList` renders all rows again whenever this function changes.
  const renderMessage = useCallback(
    (props: MessageItemProps) => (
      <GroupMessageRow
        {...props}
        cid={cid}
        groupInfo={groupInfo}
        onNudgeMember={nudgeMember}
        openMenu={openMenu}
        closeMenu={closeMenu}
      />
    ),
    [cid, groupInfo, nudgeMember, openMenu, closeMenu],
  );
  return (
    <>
      <MessageList
        {...listProps}
        chat={chat}
        contact={{ id, name, avatar }}
        unreadDividerId={unreadDividerId}
        renderMessage={renderMessage}
      />
      <ScreenReaderReplyAnnouncer message={chat.messages.at(-1)} />
    </>
  );
}
