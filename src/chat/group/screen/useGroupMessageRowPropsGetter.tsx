import { useCallback, useMemo } from 'react';
import { buildGroupTrackInfo } from '@/core/analytics';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { ChatGroup, Contact, NudgeMessageContent } from '@/model';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { MessageItemHandlers } from '../../message/MessageItem';
import type { GroupMessageRowPropsGetter } from '../../screen/list/GroupMessageRow';
import type { UseGroupChatResult } from '../session/types';
import { GroupHintMessage } from './GroupHintMessage';
import { getRoleShownAsMessageSender } from './getRoleShownAsMessageSender';
import { queueMentionForComposer } from './pendingMention';

const alwaysFalse = () => false;
const groupHint = <GroupHintMessage />;

function mentionContact({ id, name }: Contact): void {
  if (name) queueMentionForComposer([{ id, name }]);
}

/** Functions of the chat's screen that a message row needs, for example to open a menu. */
type GroupMessageRowActions = Pick<UseGroupChatResult, 'handleSendTap'> &
  Pick<MessageItemHandlers, 'openMenu' | 'closeMenu'>;

/**
 * Returns a function that computes the additional props of a message's row in a group. The function
 * is memoized, because a new function would re-render all rows. Its result need not be memoized:
 * `GroupMessageRow` ignores new `handlers` and new copies of the same `contact`.
 */
export function useGroupMessageRowPropsGetter(
  { id, cid, name }: ChatGroup,
  { handleSendTap, openMenu, closeMenu }: GroupMessageRowActions,
): GroupMessageRowPropsGetter {
  const roles = useAtomValue(contactsAtom);
  const groupInfo = useMemo(() => buildGroupTrackInfo({ id, cid, name }), [id, cid, name]);
  const actions = useStableCallbacks({ handleSendTap, openMenu, closeMenu });
  return useCallback(
    (message) => {
      const contact = getRoleShownAsMessageSender(message, roles, cid);
      const handlers: Partial<MessageItemHandlers> = {
        canFavoriteMessage: alwaysFalse,
        openMenu: actions.openMenu,
        closeMenu: actions.closeMenu,
      };
      if (message.role === 'assistant' && contact) {
        // A double press on a member's avatar nudges the member ("tap"). A long press mentions the
        // member.
        handlers.handleSendTap = (nudge: NudgeMessageContent) =>
          actions.handleSendTap(nudge, contact);
        handlers.onMentionContact = mentionContact;
      }
      const props = {
        contact,
        cid,
        groupInfo,
        hideReadStatus: true,
        systemContent: groupHint,
        handlers,
      };
      // System messages show neither a time nor an unread divider. For all other messages, do not
      // set these two props, so that the list decides.
      return message.role === 'system'
        ? { ...props, showTimeMsg: false, showUnreadDivider: false }
        : props;
    },
    [roles, cid, groupInfo, actions],
  );
}
