import { useEffect, useRef } from 'react';
import { useAssets } from '@/core/balance';
import { groupsAtom, useAtomValue } from '@/core/state';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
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

/** Groups show no read receipts, so they do not need the ids of messages that nobody has read. */
const NO_IDS: string[] = [];

/** Opens a group's chat, and returns its state and all its actions. */
export function useGroupChat({ groupId, initialMessageId }: UseGroupChatInput): UseGroupChatResult {
  const group = useAtomValue(groupsAtom).find(({ id }) => id === groupId);
  const chatId = getGroupChatId(groupId, group);
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  useRefreshGroupOnFocus(groupId, chat);
  useReloadChatAfterClear(chat, group?.clearMessagesTs);
  // Fetch the current members, since some of the roles may have been deleted.
  useRefreshGroupMembers(groupId, group?.cid);

  const { assets, refetch: refetchBalance } = useAssets();
  const { requestReplyTo, replyState } = useGroupReplies({
    groupId,
    chat,
    view,
    isOnline,
    refetchBalance,
  });
  const mediaToTextConverter = createGroupMediaToTextConverter(
    chat,
    requestReplyTo,
    refetchBalance,
  );
  const messageActions = useStableCallbacks(createGroupMessageActions(groupId, chat));
  const sendActions = useStableCallbacks(
    createGroupSendActions({
      groupId,
      chat,
      requestReplyTo,
      mediaToTextConverter,
      balance: assets?.asset.balance,
    }),
  );

  return {
    ...view,
    ...messageActions,
    ...sendActions,
    ...replyState,
    unreadMessageIds: NO_IDS,
    isOnline,
    chatId,
    draft: chat.draft,
    quote: chat.quote,
    retryRecognition: mediaToTextConverter.retryRecognition,
    groupMsgCost: GROUP_MSG_COST,
  };
}

/** Loads the chat again after it was cleared, for example on another device. */
function useReloadChatAfterClear(chat: ChatController, clearTime = 0): void {
  const lastClearTime = useRef(clearTime);
  useEffect(() => {
    if (clearTime && clearTime !== lastClearTime.current) void loadChat(chat);
    lastClearTime.current = clearTime;
  }, [chat, clearTime]);
}
