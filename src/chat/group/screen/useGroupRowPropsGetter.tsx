import { useCallback, useMemo } from 'react';
import { buildGroupTrackInfo } from '@/core/analytics';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { ChatGroup, Contact, PatUserAction } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { MessageItemHandlers } from '../../message/MessageItem';
import type { GroupRowPropsGetter } from '../../screen/list/GroupMessageRow';
import type { UseGroupChatResult } from '../session/types';
import { GroupHintMessage } from './GroupHintMessage';
import { getRoleOfMessage } from './groupSpeakers';
import { mentionInComposer } from './pendingMention';

const alwaysFalse = () => false;
const groupHint = <GroupHintMessage />;

function mentionContact({ id, name }: Contact): void {
  if (name) mentionInComposer([{ id, name }]);
}

/** Returns a function that computes the additional props of a message's row in a group. */
export function useGroupRowPropsGetter(
  { id, cid, name }: ChatGroup,
  {
    handleSendTap,
    openMenu,
    closeMenu,
  }: Pick<UseGroupChatResult, 'handleSendTap'> &
    Pick<MessageItemHandlers, 'openMenu' | 'closeMenu'>,
): GroupRowPropsGetter {
  const roles = useAtomValue(contactsAtom);
  const groupInfo = useMemo(() => buildGroupTrackInfo({ id, cid, name }), [id, cid, name]);
  // All rows re-render if the returned function changes, so it uses callbacks that stay the same.
  const chat = useStableCallbacks({ handleSendTap, openMenu, closeMenu });
  return useCallback(
    (message) => {
      const contact = getRoleOfMessage(message, roles, cid);
      const isFromMember = message.role === 'assistant' && contact !== undefined;
      const props = {
        contact,
        cid,
        groupInfo,
        hideReadStatus: true,
        systemContent: groupHint,
        // New handlers for each call are fine, since `GroupMessageRow` does not re-render for them.
        handlers: {
          canFavoriteMessage: alwaysFalse,
          openMenu: chat.openMenu,
          closeMenu: chat.closeMenu,
          handleSendTap: isFromMember
            ? (tap: PatUserAction) => chat.handleSendTap(tap, contact)
            : undefined,
          onMentionContact: isFromMember ? mentionContact : undefined,
        },
      };
      // System messages show neither a time nor an unread divider. For all other messages, do not
      // set these two props, so that the list decides.
      return message.role === 'system'
        ? { ...props, showTimeMsg: false, showUnreadDivider: false }
        : props;
    },
    [roles, cid, groupInfo, chat],
  );
}
