import { useCallback, useMemo } from 'react';
import { buildGroupTrackInfo } from '@/core/analytics';
import type { ChatGroup } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { MessageItemHandlers, MessageItemProps } from '../../message/MessageItem';
import { MessageList } from '../../screen/list/MessageList';
import type { MessageListProps } from '../../screen/list/messageListTypes';
import type { UseGroupChatResult } from '../session/types';
import { GroupMessageRow } from './GroupMessageRow';

interface GroupMessageListProps
  extends
    Pick<MessageListProps, 'layout' | 'unreadDividerId' | 'targetId' | 'onQuote'>,
    Pick<MessageItemHandlers, 'openMenu' | 'closeMenu'> {
  group: ChatGroup;
  chat: UseGroupChatResult;
}

export function GroupMessageList({
  group: { id, cid, name, avatar },
  chat: { handleSendTap, ...chat },
  openMenu,
  closeMenu,
  ...listProps
}: GroupMessageListProps) {
  const groupInfo = useMemo(() => buildGroupTrackInfo({ id, cid, name }), [id, cid, name]);
  const { onNudgeMember } = useStableCallbacks({ onNudgeMember: handleSendTap });
  const renderMessage = useCallback(
    (props: MessageItemProps) => (
      <GroupMessageRow
        {...props}
        cid={cid}
        groupInfo={groupInfo}
        onNudgeMember={onNudgeMember}
        openMenu={openMenu}
        closeMenu={closeMenu}
      />
    ),
    [cid, groupInfo, onNudgeMember, openMenu, closeMenu],
  );
  return (
    <MessageList
      {...listProps}
      chat={chat}
      contact={{ id, name, avatar }}
      renderMessage={renderMessage}
    />
  );
}
