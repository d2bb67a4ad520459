import { useAtomValue } from 'jotai';
import { useMemo } from 'react';
import { useAIGeneration, useUpdateStatus, type ChatStateHandlers } from '@/ai';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { momentsAtom } from '@/core/state';
import { useContact } from '@/roles/contacts';
import { deleteMessage, editMessage } from './sending/editMessages';
import type { OpenChat } from './OpenChat';
import { loadMore, loadNewer } from './reading/paging';
import type { ChatSessionInput, UseChatResult } from './types';
import { syncMultipleMessages } from './sending/uploads';
import { useChatState } from './useChatState';
import { useRepliesWhenOnline } from './replies/useRepliesWhenOnline';
import { useSendHandlers } from './sending/useSendHandlers';

/** The live state of one open 1:1 chat, and everything that its screen does to it. */
export function useChat({
  chatId,
  initialMessageId,
  prepareContactForPrompt,
}: ChatSessionInput): UseChatResult {
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  const operations = useMemo(() => bindOperations(chat), [chat]);
  const stateHandlers = useMemo(() => bindState(chat), [chat]);
  const { contact, updateContact, updateWholeContact } = useContact(chatId);
  const { handleMessageActions } = useUpdateStatus(chatId);
  const { profile } = useProfile();
  const { assets, refetch: refetchAssets } = useAssets();

  const generation = useAIGeneration({
    messages: view.messages,
    contact,
    moments: useAtomValue(momentsAtom),
    profile,
    stateHandlers,
    callbacks: {
      refetchAssets,
      updateContact,
      updateWholeContact,
      prepareContactForPrompt,
      handleMessageActions,
    },
    syncMultipleMessages: operations.syncMultipleMessages,
  });
  const isReady = isOnline && !view.isInitialLoading;
  const { messages } = view;
  const replies = useRepliesWhenOnline({ chat, messages, isReady, generation });
  const balance = assets?.asset.balance;
  const sendHandlers = useSendHandlers({ chat, contact, balance, ...replies });

  const { retryMessage, errorMsg, auditErrorMsg, clearErrorMsg } = generation;
  return {
    ...view,
    isOnline,
    ...operations,
    ...sendHandlers,
    draft: chat.draft,
    handleGenerate: replies.handleGenerate,
    retryMessage,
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
>;

const bindOperations = (chat: OpenChat): ChatOperations => ({
  setMessages: chat.setMessages,
  loadMore: (options) => loadMore(chat, options),
  loadNewer: () => loadNewer(chat),
  syncMultipleMessages: (messages) => syncMultipleMessages(chat, messages),
  deleteMessage: (messageId) => deleteMessage(chat, messageId),
  editMessage: (messageId, action) => editMessage(chat, messageId, action),
});

const bindState = (chat: OpenChat): ChatStateHandlers => ({
  setStatus: (status) => chat.change({ status }),
  setMessages: chat.setMessages,
  setUnreadMessageIds: (unreadMessageIds) => chat.change({ unreadMessageIds }),
});
