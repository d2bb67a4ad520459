import { useEffect, useEffectEvent, useState } from 'react';
import type { LocalMessage } from '@/model';
import { useHasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import type { ChatViewState } from '../../session/types';
import { useGroupAIScheduler } from '../rounds/useGroupAIScheduler';
import { requestPendingReplies, requestReplyTo, retryLastReply } from './requestGroupReplies';
import type { GroupReplyContext, GroupReplyState } from './types';

interface UseGroupRepliesInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  view: ChatViewState;
  isOnline: boolean;
  refetchBalance: () => unknown;
}

/**
 * Requests missing replies when the chat opens and when the device is online again. The caller must
 * call `requestReplyTo` after each message of the user.
 */
export function useGroupReplies({
  groupId,
  chat,
  view,
  isOnline,
  refetchBalance,
}: UseGroupRepliesInput): {
  requestReplyTo: (message: LocalMessage) => Promise<void>;
  replyState: GroupReplyState;
} {
  const [isTyping, setIsTyping] = useState(false);
  const [errorMsg, setErrorMsg] = useState<string | null>(null);
  const [crisisModalVisible, setCrisisModalVisible] = useState(false);
  const { runRound, cancelCurrent } = useGroupAIScheduler(setIsTyping);
  const context: GroupReplyContext = {
    groupId,
    chat,
    runRound,
    refetchBalance,
    showError: setErrorMsg,
    onCrisis: () => setCrisisModalVisible(true),
  };

  // Only the browser tab that has the lock requests replies, so that no reply is requested twice.
  // After a reload, getting the lock can take a moment.
  const hasChatsLock = useHasChatDatabaseLock();
  const canRequest = hasChatsLock && isOnline && !view.isInitialLoading;
  // Only replies to loaded messages are requested. So check again when the user's last loaded
  // message changes.
  const lastQuestionId = view.messages.findLast(({ role }) => role === 'user')?.id;
  const requestMissingReplies = useEffectEvent(() => void requestPendingReplies(context));
  useEffect(() => {
    if (canRequest) requestMissingReplies();
  }, [chat, canRequest, lastQuestionId]);

  return {
    requestReplyTo: (message) => requestReplyTo(context, message),
    replyState: {
      isTyping,
      cancelCurrent,
      handleGenerate: () => retryLastReply(context),
      errorMsg,
      clearErrorMsg: () => setErrorMsg(null),
      crisisModalVisible,
      closeCrisisModal: () => setCrisisModalVisible(false),
    },
  };
}
