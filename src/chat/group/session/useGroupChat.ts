import { useEffect, useRef } from 'react';
import { useAssets } from '@/core/balance';
import { groupsAtom, useAtomValue } from '@/core/state';
import type { ChatController } from '../../session/ChatController';
import { loadChat } from '../../session/reading/loadChat';
import { useChatState } from '../../session/useChatState';
import { getGroupChatId } from '../records/updateGroup';
import { GROUP_MSG_COST } from '../records/groupConstants';
import { useRefreshGroupMembers } from '../records/useRefreshGroupMembers';
import { createGroupMessageActions } from './createGroupMessageActions';
import { createGroupSendActions } from './createGroupSendActions';
import { createGroupMediaToTextConverter } from './groupMedia';
import type { UseGroupChatInput, UseGroupChatResult } from './types';
import { useGroupReplies } from './useGroupReplies';
import { useRefreshGroupOnFocus } from './useRefreshGroupOnFocus';

/**
 * Opens a group's chat, and returns its state and all its actions. The actions are new functions in
 * each render, so components that need stable functions wrap them in `useStableCallbacks`.
 */
export function useGroupChat({ groupId, initialMessageId }: UseGroupChatInput): UseGroupChatResult {
  const group = useAtomValue(groupsAtom).find(({ id }) => id === groupId);
  const chatId = getGroupChatId(groupId, group);
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  useRefreshGroupOnFocus(groupId, chat);
  useReloadChatAfterClear(chat, group?.clearMessagesTs);
  // Fetch the current members, since some of the roles may have been deleted.
  useRefreshGroupMembers(groupId, group?.cid);

  const { assets, refetch: refetchBalance } = useAssets();
  const { replies, replyState } = useGroupReplies({
    groupId,
    chat,
    view,
    isOnline,
    refetchBalance,
  });
  const mediaToTextConverter = createGroupMediaToTextConverter(chat, replies, refetchBalance);

  return {
    ...view,
    ...createGroupMessageActions(groupId, chat),
    ...createGroupSendActions({
      groupId,
      chat,
      replies,
      mediaToTextConverter,
      balance: assets?.asset.balance,
    }),
    ...replyState,
    // Groups show no read receipts, so they do not need the ids of the messages that the roles have
    // not read.
    unreadMessageIds: NO_IDS,
    isOnline,
    chatId,
    draft: chat.draft,
    quote: chat.quote,
    retryRecognition: mediaToTextConverter.retryRecognition,
    groupMsgCost: GROUP_MSG_COST,
  };
}

const NO_IDS: string[] = [];

/** Loads the chat again after it was cleared, for example on another device. */
function useReloadChatAfterClear(chat: ChatController, clearTime = 0): void {
  const lastClearTime = useRef(clearTime);
  useEffect(() => {
    if (clearTime && clearTime !== lastClearTime.current) void loadChat(chat);
    lastClearTime.current = clearTime;
  }, [chat, clearTime]);
}
