import { useMemo } from 'react';
import { useAssets } from '@/core/balance';
import { groupsAtom, useAtomValue } from '@/core/state';
import { useChatState } from '../../session/useChatState';
import { getGroupChatId } from '../records/updateGroup';
import { GROUP_MSG_COST } from '../records/groupConstants';
import { useRefreshGroupMembers } from '../records/useRefreshGroupMembers';
import { createGroupMessageActions } from './createGroupMessageActions';
import { createGroupSendActions } from './createGroupSendActions';
import { createGroupMediaToTextConverter } from './groupMedia';
import type { UseGroupChatInput, UseGroupChatResult } from './types';
import { useReloadGroupChatOnFocus } from './useReloadGroupChatOnFocus';
import { useGroupReplies } from './useGroupReplies';

export function useGroupChat({ groupId, initialMessageId }: UseGroupChatInput): UseGroupChatResult {
  const group = useAtomValue(groupsAtom).find(({ id }) => id === groupId);
  const chatId = getGroupChatId(groupId, group);
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  useReloadGroupChatOnFocus(groupId, chat, group?.clearMessagesTs);
  // Fetch the current members, since some of the roles may have been deleted.
  useRefreshGroupMembers(groupId, group?.cid ?? '');

  const { assets, refetch: refetchBalance } = useAssets();
  const balance = assets?.asset.balance;
  const { replies, replyState } = useGroupReplies({
    groupId,
    chat,
    view,
    isOnline,
    refetchBalance,
  });
  const operations = useMemo(() => createGroupMessageActions(groupId, chat), [groupId, chat]);
  const recognition = useMemo(
    () => createGroupMediaToTextConverter(chat, replies, refetchBalance),
    [chat, replies, refetchBalance],
  );
  const sendActions = useMemo(
    () => createGroupSendActions({ groupId, chat, replies, recognition, balance }),
    [groupId, chat, replies, recognition, balance],
  );

  // The order of these four objects does not matter, because they have no fields in common.
  return {
    ...view,
    ...operations,
    ...sendActions,
    ...replyState,
    // Groups show no read receipts, so they do not need the ids of the messages that the roles have
    // not read.
    unreadMessageIds: NO_IDS,
    isOnline,
    chatId,
    draft: chat.draft,
    quote: chat.quote,
    retryRecognition: recognition.retryRecognition,
    groupMsgCost: GROUP_MSG_COST,
  };
}

const NO_IDS: string[] = [];
