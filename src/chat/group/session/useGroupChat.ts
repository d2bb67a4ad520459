import { useCallback, useEffect, useMemo, useState } from 'react';
import { useAssets } from '@/core/balance';
import { groupsAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useChatsOwnership } from '@/store';
import { updateRecognitionMessage } from '../../session/media/updateRecognitionMessage';
import type { MediaChanges } from '../../session/media/types';
import { useRecognitionHandlers } from '../../session/media/useRecognitionHandlers';
import type { OpenChat } from '../../session/OpenChat';
import { loadMore, loadNewer } from '../../session/reading/paging';
import { convertToAudio } from '../../session/sending/convertToAudio';
import { deleteMessage, editMessage } from '../../session/sending/editMessages';
import { syncMultipleMessages } from '../../session/sending/uploads';
import { useChatState } from '../../session/useChatState';
import { GROUP_MSG_COST } from '../records/groupConstants';
import { useMemberRefresh } from '../records/useMemberRefresh';
import { useGroupAIScheduler } from '../rounds/useGroupAIScheduler';
import { createGroupSenders, requestReplyToMedia } from './createGroupSenders';
import { GroupReplies } from './GroupReplies';
import { refreshGroupPreview } from './groupPreview';
import type { GroupSessionInput, UseGroupChatResult } from './types';
import { useGroupFocus } from './useGroupFocus';

/** Opens a group chat, and returns its state and all its actions. */
export function useGroupChat({ groupId, initialMessageId }: GroupSessionInput): UseGroupChatResult {
  const group = useAtomValue(groupsAtom).find(({ id }) => id === groupId);
  const chatId = group?.cid || groupId;
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  useGroupFocus(groupId, chat, group?.clearMessagesTs);
  // Also removes members whose roles were deleted.
  useMemberRefresh(groupId, group?.cid ?? '');

  const [isTyping, setIsTyping] = useState(false);
  const [errorMsg, setErrorMsg] = useState<string | null>(null);
  const [crisisModalVisible, setCrisisModalVisible] = useState(false);
  const { assets, refetch } = useAssets();
  const { runRound, cancelCurrent } = useGroupAIScheduler(setIsTyping);
  const replies = useMemo(
    () =>
      new GroupReplies({
        groupId,
        chat,
        runRound,
        showError: setErrorMsg,
        onCrisis: () => setCrisisModalVisible(true),
        refetchBalance: refetch,
      }),
    [groupId, chat, runRound, refetch],
  );
  useOwedReplies(replies, {
    isReady: isOnline && !view.isInitialLoading,
    lastQuestionId: view.messages.findLast(({ role }) => role === 'user')?.id,
  });

  const operations = useMemo(
    () => bindOperations(groupId, chat, replies),
    [groupId, chat, replies],
  );
  const recognition = useRecognitionHandlers({
    updateRecognitionMessage: operations.updateRecognition,
    refetchAssets: refetch,
    handleGenerateWithReplyMode: useCallback(
      (message: LocalMessage) => requestReplyToMedia(replies, message),
      [replies],
    ),
  });
  const balance = assets?.asset.balance;
  const senders = useMemo(
    () => createGroupSenders({ groupId, chat, replies, recognition, balance }),
    [groupId, chat, replies, recognition, balance],
  );

  const handleGenerate = useCallback(() => replies.answer(), [replies]);
  const clearErrorMsg = useCallback(() => setErrorMsg(null), []);
  const closeCrisisModal = useCallback(() => setCrisisModalVisible(false), []);

  return {
    ...view,
    // Groups have no read receipts.
    unreadMessageIds: NO_IDS,
    isOnline,
    chatId,
    ...operations,
    ...senders,
    retryRecognition: recognition.retryRecognition,
    draft: chat.draft,
    quote: chat.quote,
    handleGenerate,
    cancelCurrent,
    isTyping,
    errorMsg,
    clearErrorMsg,
    crisisModalVisible,
    closeCrisisModal,
    groupMsgCost: GROUP_MSG_COST,
  };
}

const NO_IDS: string[] = [];

/**
 * Requests the replies that the group owes, when the chat opens, when the network returns, and
 * after each message of the user.
 */
function useOwedReplies(
  replies: GroupReplies,
  { isReady, lastQuestionId }: { isReady: boolean; lastQuestionId?: string },
): void {
  // After a reload, the previous page may still own the chats for a moment. Only the page that owns
  // them may request replies.
  const canUseChats = useChatsOwnership();

  useEffect(() => {
    if (canUseChats && isReady) void replies.resume();
  }, [replies, canUseChats, isReady, lastQuestionId]);
}

const bindOperations = (groupId: string, chat: OpenChat, replies: GroupReplies) => ({
  loadMore: loadMore.bind(null, chat),
  loadNewer: () => loadNewer(chat),
  deleteMessage: (messageId: string) => {
    deleteMessage(chat, messageId);
    void refreshGroupPreview(groupId, chat);
  },
  editMessage: async (messageId: string, action: object) => {
    const editing = editMessage(chat, messageId, action);
    void refreshGroupPreview(groupId, chat);
    await editing;
  },
  convertToAudio: convertToAudio.bind(null, chat),
  resendMessage: async (message: LocalMessage) => {
    await syncMultipleMessages(chat, [message]);
  },
  updateRecognition: (messageId: string, changes: MediaChanges) => {
    const message = chat.latest.getView().messages.find(({ id }) => id === messageId);
    // Record the owed reply before the description or transcript is stored. If the app were closed
    // in between, nothing else would request the reply.
    if (message && changes.completion?.trim()) replies.owe(message);
    return updateRecognitionMessage(chat, messageId, changes, { owesReply: false });
  },
});
