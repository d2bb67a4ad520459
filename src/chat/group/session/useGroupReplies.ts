import { useEffect, useEffectEvent, useState } from 'react';
import { useHasChatDatabaseLock } from '@/store';
import type { ChatController } from '../../session/ChatController';
import type { ChatViewState } from '../../session/types';
import { useGroupAIScheduler } from '../rounds/useGroupAIScheduler';
import { GroupReplyRequester } from './GroupReplyRequester';
import type { GroupReplyState } from './types';

interface UseGroupRepliesInput {
  /** The group's id on this device. The server uses `cid` instead. */
  groupId: string;
  chat: ChatController;
  view: ChatViewState;
  isOnline: boolean;
  refetchBalance: () => unknown;
}

/**
 * Requests missing replies when the chat opens, when the device is online again, and after each
 * message of the user.
 */
export function useGroupReplies({
  groupId,
  chat,
  view,
  isOnline,
  refetchBalance,
}: UseGroupRepliesInput): {
  replies: GroupReplyRequester;
  replyState: GroupReplyState;
} {
  const [isTyping, setIsTyping] = useState(false);
  const [errorMsg, setErrorMsg] = useState<string | null>(null);
  const [crisisModalVisible, setCrisisModalVisible] = useState(false);
  const { runRound, cancelCurrent } = useGroupAIScheduler(setIsTyping);
  const replies = new GroupReplyRequester({
    groupId,
    chat,
    runRound,
    refetchBalance,
    showError: setErrorMsg,
    onCrisis: () => setCrisisModalVisible(true),
  });

  // Only the browser tab that has the lock requests replies, so that no reply is requested twice.
  // After a reload, getting the lock can take a moment.
  const hasChatsLock = useHasChatDatabaseLock();
  const canRequest = hasChatsLock && isOnline && !view.isInitialLoading;
  const requestPendingReplies = useEffectEvent(() => replies.requestPendingReplies());
  // `requestPendingReplies` skips messages that are not loaded yet. So call it again when the
  // user's last loaded message changes.
  const lastQuestionId = view.messages.findLast(({ role }) => role === 'user')?.id;
  useEffect(() => {
    if (canRequest) void requestPendingReplies();
  }, [chat, canRequest, lastQuestionId]);

  const replyState: GroupReplyState = {
    isTyping,
    cancelCurrent,
    handleGenerate: () => replies.requestReplyToLastMessage(),
    errorMsg,
    clearErrorMsg: () => setErrorMsg(null),
    crisisModalVisible,
    closeCrisisModal: () => setCrisisModalVisible(false),
  };
  return { replies, replyState };
}
