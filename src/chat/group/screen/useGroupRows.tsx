import { useCallback, useMemo } from 'react';
import { buildGroupTrackInfo } from '@/core/analytics';
import { contactsAtom, pendingGroupMentionTextAtom, store, useAtomValue } from '@/core/state';
import type { ChatGroup, Contact } from '@/model';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import type { MessageItemHandlers } from '../../message/MessageItem';
import type { GetRowFacts } from '../../screen/list/OwnRow';
import type { UseGroupChatResult } from '../session/types';
import { GroupHintMessage } from './GroupHintMessage';
import { getRowContact } from './groupSpeakers';

const never = () => false;
const hint = <GroupHintMessage />;

const mention = ({ name }: Contact): void => {
  if (name) store.set(pendingGroupMentionTextAtom, `@${name} `);
};

/** What each message's row has of its own in a group. */
export function useGroupRows(
  { id, cid, name }: ChatGroup,
  {
    handleSendTap,
    openMenu,
    closeMenu,
  }: Pick<UseGroupChatResult, 'handleSendTap'> &
    Pick<MessageItemHandlers, 'openMenu' | 'closeMenu'>,
): GetRowFacts {
  const roles = useAtomValue(contactsAtom);
  const groupInfo = useMemo(() => buildGroupTrackInfo({ id, cid, name }), [id, cid, name]);
  const chat = useSteadyHandlers({ handleSendTap, openMenu, closeMenu });
  return useCallback(
    (message) => {
      const contact = getRowContact(message, roles, cid);
      return {
        contact,
        cid,
        groupInfo,
        hideReadStatus: true,
        systemView: hint,
        ...(message.role === 'system' && { showTimeMsg: false, showUnreadDivider: false }),
        handlers: {
          canFavoriteMessage: never,
          openMenu: chat.openMenu,
          closeMenu: chat.closeMenu,
          ...(message.role === 'assistant' &&
            contact && {
              handleSendTap: (tap) => chat.handleSendTap(tap, contact),
              onMentionContact: mention,
            }),
        },
      };
    },
    [roles, cid, groupInfo, chat],
  );
}
