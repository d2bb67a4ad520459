import { useEffect, useState } from 'react';
import { useHasChatDatabaseLock } from '@/store';
import { useValueRecreatedOnKeyChange } from '@/ui/kit/useValueRecreatedOnKeyChange';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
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
 * Returns `replies`, which requests the members' replies, and `replyState` for the screen. Missing
 * replies are requested automatically when the chat opens, when the device is online again, and
 * after each message of the user.
 */
export function useGroupReplies({
  groupId,
  chat,
  view,
  isOnline,
  refetchBalance,
}: UseGroupRepliesInput): { replies: GroupReplyRequester; replyState: GroupReplyState } {
  const [isTyping, setIsTyping] = useState(false);
  const [errorMsg, setErrorMsg] = useState<string | null>(null);
  const [crisisModalVisible, setCrisisModalVisible] = useState(false);
  const { runRound, cancelCurrent } = useGroupAIScheduler(setIsTyping);
  // `replies` outlives this render, so give it callbacks that never become outdated.
  const callbacks = useStableCallbacks({
    runRound,
    refetchBalance,
    showError: setErrorMsg,
    onCrisis: () => setCrisisModalVisible(true),
  });
  // Create a new requester when `chat` changes, for example because the same group is opened at
  // another message. Replies in progress continue with the old requester, and this screen still
  // shows their state.
  const replies = useValueRecreatedOnKeyChange(
    chat,
    () => new GroupReplyRequester({ groupId, chat, ...callbacks }),
  );

  // Only the browser tab that has the lock requests replies, so that no reply is requested twice.
  // After a reload, getting the lock can take a moment.
  const hasChatsLock = useHasChatDatabaseLock();
  const canRequest = hasChatsLock && isOnline && !view.isInitialLoading;
  const lastQuestionId = view.messages.findLast(({ role }) => role === 'user')?.id;
  // Request all replies that the user is still waiting for. Repeat this after each message of the
  // user (`lastQuestionId`), because an earlier request may have failed.
  useEffect(() => {
    if (canRequest) void replies.resume();
  }, [replies, canRequest, lastQuestionId]);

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
