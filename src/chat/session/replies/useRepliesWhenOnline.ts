import { useCallback, useEffect } from 'react';
import {
  hasPendingRecognition,
  isUnchecked,
  isUnderstood,
  judgeDebt,
  type AIGeneration,
  type Attempt,
  type GenerateOptions,
} from '@/ai';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { ownsChats, useOwnsChats } from '@/store';
import {
  closeAttempt,
  isReplyUnderWay,
  noteRedPacket,
  noteReplyJob,
  oweReply,
  readDueReplies,
  settleReply,
  takeUnansweredReplies,
  wakeReplies,
  type DueReply,
} from './dueReplies';
import type { OpenChat } from '../OpenChat';
import { getCheckedMessages } from './getCheckedMessages';
import { drawRedPacket } from './redPacketActivities';
import { releaseTexts } from '../sending/textChecks';

/** Between two tries to have a text checked. */
const PAUSE = 30_000;

interface RepliesInput {
  chat: OpenChat;
  messages: LocalMessage[];
  /** The chat is loaded and there is a network. */
  isReady: boolean;
  generation: AIGeneration;
}

/**
 * Has the role answer what the chat shows. What comes to nothing without a network, or because the
 * app is closed in the middle, is taken up again when there is one, or when the chat is next open.
 */
export function useRepliesWhenOnline({ chat, messages, isReady, generation }: RepliesInput) {
  const { handleGenerate: generate, retryMessage: generateAnew, clearErrorMsg } = generation;
  // The tab that has the chats answers in them; a second one would do it all again.
  const canWork = useOwnsChats() && isReady;

  const answerDue = useCallback(
    async (options?: GenerateOptions) => {
      await readDueReplies();
      if (!ownsChats()) return;
      const shown = getCheckedMessages(chat);
      // The list changes when the picture or the recording is understood, or when that has failed.
      if (hasPendingRecognition(shown)) return;
      const due = await takeUnansweredReplies(chat.chatId, shown);
      if (due.length > 0) clearErrorMsg();
      await Promise.all(
        // The options are for what has just been asked for.
        due.map((reply) => answer(chat, generate, reply, reply === due.at(-1) ? options : {})),
      );
    },
    [chat, generate, clearErrorMsg],
  );

  const handleGenerate = useCallback(
    (options?: GenerateOptions) => {
      oweReply(chat.chatId, getCheckedMessages(chat).filter(isUnderstood));
      return answerDue(options);
    },
    [chat, answerDue],
  );

  /** The first answer comes before another one, also when its failure was closed. */
  const retryMessage = useCallback(async () => {
    await readDueReplies();
    if (isReplyUnderWay(chat.chatId, getCheckedMessages(chat))) await handleGenerate();
    else await generateAnew();
  }, [chat, handleGenerate, generateAnew]);

  /** Sends the texts that wait for their check, and has the role answer whatever it has not. */
  const answerWaiting = useCallback(async () => {
    await releaseTexts(chat);
    await answerDue();
  }, [chat, answerDue]);

  useEffect(() => {
    if (canWork) void answerWaiting();
  }, [canWork, messages, answerWaiting]);

  useEffect(() => () => wakeReplies(chat.chatId), [chat]);

  const isHeldUp = canWork && messages.some(isUnchecked);
  useEffect(() => {
    if (!isHeldUp) return undefined;
    const timer = setInterval(() => void answerWaiting(), PAUSE);
    return () => clearInterval(timer);
  }, [isHeldUp, answerWaiting]);

  return { handleGenerate, retryMessage, answerWaiting };
}

/** What was drawn once comes with the answer, whatever happens to the app until then. */
function drawOnce(chatId: string, due: DueReply, question?: LocalMessage): string | undefined {
  if (due.jobId || due.redPacketActivityId) return due.redPacketActivityId;
  const drawn = drawRedPacket(question);
  if (drawn) noteRedPacket(chatId, due.id, drawn);
  return drawn;
}

async function answer(
  chat: OpenChat,
  generate: AIGeneration['handleGenerate'],
  due: DueReply,
  options?: GenerateOptions,
): Promise<void> {
  const { chatId } = chat;
  const { id, jobId, messageId } = due;
  const attempt: Attempt = { isOffline: !(await isConnected()) };
  if (!attempt.isOffline && chat.isSameSession()) {
    const allMsgs = getCheckedMessages(chat);
    const question = allMsgs.find((message) => message.id === messageId);
    const reply = await generate({
      allMsgs,
      questionId: messageId,
      redPacketActivityId: drawOnce(chatId, due, question),
      ...options,
      ...(jobId && { jobId, bypassConcurrentGuard: true }),
      idempotencyKey: id,
      onJob(state, submittedId) {
        attempt.order = state;
        if (state !== 'ended') noteReplyJob(chatId, id, submittedId);
      },
      onStored: () => settleReply(chatId, id),
      onPutOff() {
        attempt.isPutOff = true;
      },
      // A dialog would take the cursor from who writes on, only to close when the network returns.
      async isAskedAgain() {
        if (due.isOrdered) attempt.order ??= 'ordered';
        attempt.isOffline = !(await isConnected());
        attempt.isShown = !attempt.isOffline || judgeDebt(attempt) === 'settled';
        return !attempt.isShown;
      },
    });
    attempt.isDone = reply !== undefined;
    attempt.isOffline ||= !(await isConnected());
  }
  closeAttempt(chatId, id, {
    ...attempt,
    isHandedOver: !chat.isSameSession() || !ownsChats(),
    isShown: attempt.isShown && chat.isCurrent(),
  });
}
