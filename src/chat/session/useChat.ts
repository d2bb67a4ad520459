import { useMemo } from 'react';
import {
  DEFAULT_REPLY_LANGUAGE_CODE,
  useAIGeneration,
  type AIGeneration,
  type ChatStateHandlers,
} from '@/ai';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { momentsAtom, useAtomValue } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { useSummary } from '../summary';
import { useAutoTranslate } from '../translation';
import { addCallMemory } from './handOvers/addCallMemory';
import { setAddCallMemory } from './handOvers/postEndedCalls';
import { updateRecognitionMessage } from './media/updateRecognitionMessage';
import { useRecognitionHandlers } from './media/useRecognitionHandlers';
import type { OpenChat } from './OpenChat';
import { loadMore, loadNewer } from './reading/paging';
import { cancelRepliesTo } from './replies/dueReplies';
import { getModeratedMessages } from './replies/getModeratedMessages';
import { useRepliesWhenOnline } from './replies/useRepliesWhenOnline';
import { convertToAudio } from './sending/convertToAudio';
import { deleteMessage, editMessage } from './sending/editMessages';
import { recallMessage } from './sending/recallMessage';
import { reveal } from './sending/stagedMessages';
import { removeLocalMessages } from './sending/storeMessages';
import { syncMultipleMessages } from './sending/uploads';
import { useSendHandlers } from './sending/useSendHandlers';
import type { ChatSessionInput, UseChatResult } from './types';
import { useChatState } from './useChatState';

setAddCallMemory(addCallMemory);

/** Opens a 1:1 chat, and returns its state and all its actions. */
export function useChat({
  chatId,
  initialMessageId,
  prepareContactForPrompt,
}: ChatSessionInput): UseChatResult {
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  const operations = useMemo(() => bindOperations(chat), [chat]);
  const messageUpdates = useMemo(() => bindMessageUpdates(chat), [chat]);
  const stateHandlers = useMemo(() => bindStateHandlers(chat), [chat]);
  const { contact, updateContact } = useContact(chatId);
  const { profile } = useProfile();
  const { assets, refetch: refetchAssets } = useAssets();
  const { handleAutoTranslate } = useAutoTranslate({ roleLanguage: contact?.languageCode });
  const { messages, isInitialLoading, hasNewer } = view;

  const generation = useAIGeneration({
    messages,
    contact,
    moments: useAtomValue(momentsAtom),
    profile,
    stateHandlers,
    callbacks: {
      refetchAssets,
      prepareContactForPrompt,
      handleAutoTranslate,
      forgetRepliesTo: (messageId) => cancelRepliesTo(chatId, messageId),
    },
    syncMultipleMessages: operations.syncMultipleMessages,
  });
  // The app can request replies only once the role is loaded.
  const isReady = isOnline && !isInitialLoading && contact !== undefined;
  const replies = useRepliesWhenOnline({ chat, messages, isReady, generation });
  const recognition = useRecognitionHandlers({
    ...messageUpdates,
    refetchAssets,
    handleGenerateWithReplyMode: replies.requestReplies,
    languageCode: contact?.languageCode || DEFAULT_REPLY_LANGUAGE_CODE,
  });
  const sendHandlers = useSendHandlers({
    chat,
    contact,
    profile,
    balance: assets?.asset.balance,
    recognition,
    ...replies,
  });
  const newestMessageId = hasNewer ? undefined : messages.at(-1)?.id;
  useSummary({ chatId, contact, newestMessageId, updateContact });

  const { hasRetryFailed, errorMsg, auditErrorMsg, clearErrorMsg } = generation;
  const { handleGenerate, retryMessage } = replies;
  return {
    ...view,
    isOnline,
    ...operations,
    ...sendHandlers,
    recallMessage: (messageId) => recallAndReact(chat, messageId, generation),
    retryRecognition: recognition.retryRecognition,
    draft: chat.draft,
    quote: chat.quote,
    handleGenerate,
    handleGenerateFixedRedPacket: generation.handleGenerateFixedRedPacket,
    retryMessage,
    tryAgain: hasRetryFailed ? retryMessage : handleGenerate,
    errorMsg,
    auditErrorMsg,
    clearErrorMsg,
  };
}

type ChatOperations = Pick<
  UseChatResult,
  | 'setMessages'
  | 'loadMore'
  | 'loadNewer'
  | 'syncMultipleMessages'
  | 'deleteMessage'
  | 'editMessage'
  | 'convertToAudio'
>;

const bindOperations = (chat: OpenChat): ChatOperations => ({
  setMessages: chat.setMessages,
  loadMore: (options) => loadMore(chat, options),
  loadNewer: () => loadNewer(chat),
  syncMultipleMessages: (messages) => syncMultipleMessages(chat, messages),
  deleteMessage: (messageId) => deleteMessage(chat, messageId),
  editMessage: (messageId, action) => editMessage(chat, messageId, action),
  convertToAudio: (messageId, spoken) => convertToAudio(chat, messageId, spoken),
});

const bindMessageUpdates = (chat: OpenChat) => ({
  updateRecognitionMessage: updateRecognitionMessage.bind(null, chat),
  removeLocalMessage: (messageId: string) => removeLocalMessages(chat.latest, [messageId]),
});

const bindStateHandlers = (chat: OpenChat): ChatStateHandlers => ({
  setStatus: (status) => chat.change({ status }),
  setMessages: chat.setMessages,
  showMessage: (message) => reveal(chat, message),
  setUnreadMessageIds: (unreadMessageIds) => chat.change({ unreadMessageIds }),
});

/**
 * Recalls a message on the server, and then requests the role's reaction. Resolves to false if the
 * message could not be recalled.
 */
async function recallAndReact(
  chat: OpenChat,
  messageId: string,
  { handleRecallReaction }: Pick<AIGeneration, 'handleRecallReaction'>,
): Promise<boolean> {
  const recalled = await recallMessage(chat, messageId);
  if (!recalled) return false;
  const isUnread = recalled.recalledAction.recallState === 'unseen';
  if (isUnread) cancelRepliesTo(chat.chatId, messageId);
  await handleRecallReaction({ ...recalled, allMsgs: getModeratedMessages(chat) });
  return true;
}
