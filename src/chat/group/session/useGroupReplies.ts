import { useEffect, useMemo, useState } from 'react';
import { useHasChatsLock } from '@/store';
import { useKeyedState } from '@/ui/kit/useKeyedState';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { OpenChat } from '../../session/OpenChat';
import type { ChatViewState } from '../../session/types';
import { useGroupAIScheduler } from '../rounds/useGroupAIScheduler';
import { GroupReplyRequester } from './GroupReplyRequester';
import type { GroupReplyState } from './types';

interface UseGroupRepliesInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  view: ChatViewState;
  isOnline: boolean;
  refetchBalance: () => unknown;
}

/**
 * Returns the object that requests the members' replies, and the state of these replies for the
 * screen. Also requests the replies that the group owes: when the chat opens, when the network
 * returns, and after each message of the user.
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
  const replies = useKeyedState(
    chat,
    () => new GroupReplyRequester({ groupId, chat, ...callbacks }),
  );

  // After a reload, the previous page may still own the chats for a moment. Only the page that owns
  // them may request replies.
  const hasChatsLock = useHasChatsLock();
  const canRequest = hasChatsLock && isOnline && !view.isInitialLoading;
  const lastQuestionId = view.messages.findLast(({ role }) => role === 'user')?.id;
  // The effect does not read `lastQuestionId`, but must run again when it changes: a new message of
  // the user is a good moment to request older replies again whose last attempt has failed.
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
