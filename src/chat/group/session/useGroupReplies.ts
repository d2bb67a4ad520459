import { useEffect, useMemo, useState } from 'react';
import { useHasBrowserTabLock } from '@/store';
import { useValueRecreatedOnKeyChange } from '@/ui/kit/useValueRecreatedOnKeyChange';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { ChatController } from '../../session/ChatController';
import type { ChatViewState } from '../../session/types';
import { useGroupAIScheduler } from '../rounds/useGroupAIScheduler';
import { GroupReplyRequester } from './GroupReplyRequester';
import type { GroupReplyState } from './types';

interface UseGroupRepliesInput {
  /** The group's id on this device. */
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
  const callbacks = useStableCallbacks({
    runRound,
    refetchBalance,
    showError: setErrorMsg,
    onCrisis: () => setCrisisModalVisible(true),
  });
  // `GroupReplyRequester` stores which messages have got a reply, so keep the same object while the
  // chat is open.
  const replies = useValueRecreatedOnKeyChange(
    chat,
    () => new GroupReplyRequester({ groupId, chat, ...callbacks }),
  );

  // Only one page may request replies. After a reload, the previous page may still own the chats
  // for a moment, so wait for the lock.
  const hasChatsLock = useHasBrowserTabLock();
  const canRequest = hasChatsLock && isOnline && !view.isInitialLoading;
  const lastQuestionId = view.messages.findLast(({ role }) => role === 'user')?.id;
  // Also request older replies again when the user sends a message (`lastQuestionId`), because
  // their last attempt may have failed.
  useEffect(() => {
    if (canRequest) void replies.resume();
  }, [replies, canRequest, lastQuestionId]);

  const actions = useMemo(
    () => ({
      handleGenerate: () => replies.answerLastMessage(),
      clearErrorMsg: () => setErrorMsg(null),
      closeCrisisModal: () => setCrisisModalVisible(false),
    }),
    [replies],
  );
  const replyState = { ...actions, cancelCurrent, isTyping, errorMsg, crisisModalVisible };
  return { replies, replyState };
}
