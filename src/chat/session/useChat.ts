import { useMemo } from 'react';
import { DEFAULT_REPLY_LANGUAGE_CODE, useAIGeneration, type RoleReplyFunctions } from '@/ai';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { momentsAtom, useAtomValue } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { useSummary } from '../summary';
import { useAutoTranslate } from '../translation';
import {
  createChatHistoryActions,
  createChatScreenStateSetters,
  createMediaMessageUpdaters,
} from './chatHistoryActions';
import { useRecognitionHandlers } from './media/useRecognitionHandlers';
import type { ChatController } from './ChatController';
import { cancelPendingRepliesTo } from './replies/pendingReplies';
import { getMessagesApprovedByModeration } from './replies/getMessagesApprovedByModeration';
import { useReplyRequests, type ReplyRequester } from './replies/useReplyRequests';
import { recallMessage } from './sending/recallMessage';
import { useSendHandlers } from './sending/useSendHandlers';
import type { ReplyRequestActions, UseChatOptions, UseChatResult } from './types';
import { useChatState } from './useChatState';

/**
 * Opens a 1:1 chat, and returns its state and all its actions. The parts build on each other:
 * 1. `useChatState` holds the messages and keeps them in sync.
 * 2. `useAIGeneration` gets one reply from the AI for each request.
 * 3. `useReplyRequests` decides when to request a reply from `useAIGeneration`, and repeats failed
 *    attempts.
 * 4. `useRecognitionHandlers` converts images and recordings to text, which the role can read.
 * 5. `useSendHandlers` sends the user's messages, and then makes `useReplyRequests` request a reply.
 */
export function useChat({
  chatId,
  initialMessageId,
  prepareContactForPrompt,
}: UseChatOptions): UseChatResult {
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  const historyActions = useMemo(() => createChatHistoryActions(chat), [chat]);
  const mediaUpdates = useMemo(() => createMediaMessageUpdaters(chat), [chat]);
  const viewSetters = useMemo(() => createChatScreenStateSetters(chat), [chat]);
  const { contact, updateContact } = useContact(chatId);
  const { profile } = useProfile();
  const { assets, refetch: refetchAssets } = useAssets();
  const moments = useAtomValue(momentsAtom);
  const { handleAutoTranslate } = useAutoTranslate({ roleLanguage: contact?.languageCode });
  const { messages, isInitialLoading, hasNewer } = view;

  const generation = useAIGeneration({
    // These messages can be outdated after an `await`. So `fetchPendingReply` and
    // `recallAndLetRoleReact` pass the current messages as `allMsgs`.
    messages,
    contact,
    moments,
    profile,
    stateHandlers: viewSetters,
    callbacks: {
      refetchAssets,
      prepareContactForPrompt,
      handleAutoTranslate,
      forgetRepliesTo: (messageId) => cancelPendingRepliesTo(chatId, messageId),
    },
    syncMultipleMessages: historyActions.syncMultipleMessages,
  });
  // The app cannot request replies until the role is loaded.
  const isReady = isOnline && !isInitialLoading && contact !== undefined;
  const requests = useReplyRequests({ chat, messages, isReady, generation });

  const recognition = useRecognitionHandlers({
    ...mediaUpdates,
    refetchAssets,
    handleGenerateWithReplyMode: requests.moderateAndFetchReplies,
    languageCode: contact?.languageCode || DEFAULT_REPLY_LANGUAGE_CODE,
  });
  const sendActions = useSendHandlers({
    chat,
    contact,
    profile,
    balance: assets?.asset.balance,
    recognition,
    requests,
  });
  const newestMessageId = hasNewer ? undefined : messages.at(-1)?.id;
  useSummary({ chatId, contact, newestMessageId, updateContact });

  // No field overwrites another: `UseChatResult` extends the types of all merged objects, and does
  // not compile if two of them use the same name for different things.
  return {
    ...view,
    ...historyActions,
    ...sendActions,
    ...createReplyRequestActions(chat, requests, generation),
    isOnline,
    draft: chat.draft,
    quote: chat.quote,
    retryRecognition: recognition.retryRecognition,
  };
}

/**
 * Returns the functions with which the chat screen requests replies and recalls messages, under the
 * names that the screen uses.
 */
const createReplyRequestActions = (
  chat: ChatController,
  { requestReply, replaceLastReply }: ReplyRequester,
  generation: RoleReplyFunctions,
): ReplyRequestActions => ({
  handleGenerate: requestReply,
  handleGenerateFixedRedPacket: generation.handleGenerateFixedRedPacket,
  retryMessage: replaceLastReply,
  tryAgain: generation.hasRetryFailed ? replaceLastReply : requestReply,
  recallMessage: (messageId) => recallAndLetRoleReact(chat, messageId, generation),
  errorMsg: generation.errorMsg,
  auditErrorMsg: generation.auditErrorMsg,
  clearErrorMsg: generation.clearErrorMsg,
});

/**
 * Recalls a message on the server, and then requests the role's reaction. Resolves to false if the
 * message could not be recalled.
 */
async function recallAndLetRoleReact(
  chat: ChatController,
  messageId: string,
  { handleRecallReaction }: Pick<RoleReplyFunctions, 'handleRecallReaction'>,
): Promise<boolean> {
  const recalled = await recallMessage(chat, messageId);
  if (!recalled) return false;
  const isUnread = recalled.recalledAction.recallState === 'unseen';
  if (isUnread) cancelPendingRepliesTo(chat.chatId, messageId);
  await handleRecallReaction({ ...recalled, allMsgs: getMessagesApprovedByModeration(chat) });
  return true;
}
