import { useCallback, useEffect, useMemo, useState } from 'react';
import { useAssets } from '@/core/balance';
import { groupsAtom, useAtomValue } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useOwnsChats } from '@/store';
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
import { useGroupAIScheduler } from '../rounds';
import { answerMedia, bindGroupSenders } from './bindGroupSenders';
import { GroupTalk } from './GroupTalk';
import { showEndInList } from './preview';
import type { GroupSessionInput, UseGroupChatResult } from './types';
import { useGroupFocus } from './useGroupFocus';

/** The live state of one open group chat, and everything that its screen does to it. */
export function useGroupChat({ groupId, initialMessageId }: GroupSessionInput): UseGroupChatResult {
  const group = useAtomValue(groupsAtom).find(({ id }) => id === groupId);
  const chatId = group?.cid || groupId;
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  useGroupFocus(groupId, chat, group?.clearMessagesTs);

  const [isTyping, setIsTyping] = useState(false);
  const [errorMsg, setErrorMsg] = useState<string | null>(null);
  const [crisisModalVisible, setCrisisModalVisible] = useState(false);
  const { assets, refetch } = useAssets();
  const { runRound, cancelCurrent } = useGroupAIScheduler(setIsTyping);
  const talk = useMemo(
    () =>
      new GroupTalk({
        groupId,
        chat,
        runRound,
        onFailure: setErrorMsg,
        onCrisis: () => setCrisisModalVisible(true),
        onEnd: refetch,
      }),
    [groupId, chat, runRound, refetch],
  );
  // Roles may have been deleted since, and speak no more.
  useMemberRefresh(groupId, group?.cid ?? '');
  useOpening(talk, {
    isReady: isOnline && !view.isInitialLoading,
    questionId: view.messages.findLast(({ role }) => role === 'user')?.id,
  });

  const operations = useMemo(() => bindOperations(groupId, chat, talk), [groupId, chat, talk]);
  const recognition = useRecognitionHandlers({
    updateRecognitionMessage: operations.updateRecognition,
    refetchAssets: refetch,
    handleGenerateWithReplyMode: useCallback(
      (message: LocalMessage) => answerMedia(talk, message),
      [talk],
    ),
  });
  const balance = assets?.asset.balance;
  const senders = useMemo(
    () => bindGroupSenders({ groupId, chat, talk, recognition, balance }),
    [groupId, chat, talk, recognition, balance],
  );

  return {
    ...view,
    // Nobody in a group reads for all of them.
    unreadMessageIds: NONE,
    isOnline,
    chatId,
    ...operations,
    ...senders,
    retryRecognition: recognition.retryRecognition,
    draft: chat.draft,
    quote: chat.quote,
    handleGenerate: useCallback(() => talk.answer(), [talk]),
    cancelCurrent,
    isTyping,
    errorMsg,
    clearErrorMsg: useCallback(() => setErrorMsg(null), []),
    crisisModalVisible,
    closeCrisisModal: useCallback(() => setCrisisModalVisible(false), []),
    groupMsgCost: GROUP_MSG_COST,
  };
}

const NONE: string[] = [];

/** The group gives the answers that it owes. */
function useOpening(
  talk: GroupTalk,
  { isReady, questionId }: { isReady: boolean; questionId?: string },
): void {
  // After a reload it takes a while until this tab has the chats, and longer until it can read them.
  const canWork = useOwnsChats();

  useEffect(() => {
    if (canWork && isReady) void talk.resume();
  }, [talk, canWork, isReady, questionId]);
}

const bindOperations = (groupId: string, chat: OpenChat, talk: GroupTalk) => ({
  loadMore: loadMore.bind(null, chat),
  loadNewer: () => loadNewer(chat),
  deleteMessage: (messageId: string) => {
    deleteMessage(chat, messageId);
    void showEndInList(groupId, chat);
  },
  editMessage: async (messageId: string, action: object) => {
    const editing = editMessage(chat, messageId, action);
    void showEndInList(groupId, chat);
    await editing;
  },
  convertToAudio: convertToAudio.bind(null, chat),
  resendMessage: async (message: LocalMessage) => {
    await syncMultipleMessages(chat, [message]);
  },
  updateRecognition: (messageId: string, changes: MediaChanges) => {
    const message = chat.latest.getView().messages.find(({ id }) => id === messageId);
    // Before it shows that it was understood: from then on nobody looks at it again.
    if (message && changes.completion?.trim()) talk.owe(message);
    return updateRecognitionMessage(chat, messageId, changes, { owesReply: false });
  },
});
