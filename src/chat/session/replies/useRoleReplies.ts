import { useAIGeneration } from '@/ai';
import { useProfile } from '@/core/profile';
import { momentsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { autoTranslate } from '../../translation/autoTranslate';
import type { ChatController } from '../ChatController';
import { createChatScreenStateSetters } from '../chatHistoryActions';
import { syncMultipleMessages } from '../sending/syncMultipleMessages';
import type { ChatViewState, ReplyRequestActions, UseChatOptions } from '../types';
import { cancelPendingRepliesTo } from './pendingReplies';
import { recallAndLetRoleReact } from './recallAndLetRoleReact';
import { useReplyRequests, type ReplyRequester } from './useReplyRequests';

interface RoleRepliesInput extends Pick<UseChatOptions, 'prepareContactForPrompt'> {
  chat: ChatController;
  view: ChatViewState;
  isOnline: boolean;
  /** The role. Undefined until it is loaded. */
  contact?: Contact;
  /** Refetches the user's balance after a paid request. */
  refetchAssets: () => unknown;
}

interface RoleReplies {
  /** Requests replies to messages that were just sent. */
  requests: ReplyRequester;
  actions: ReplyRequestActions;
}

/**
 * Lets the role reply in an open chat. `useReplyRequests` decides when the role must reply, and
 * `useAIGeneration` gets each reply from the AI and shows it.
 */
export function useRoleReplies({
  chat,
  view: { messages, isInitialLoading },
  isOnline,
  contact,
  refetchAssets,
  prepareContactForPrompt,
}: RoleRepliesInput): RoleReplies {
  const { profile } = useProfile();
  const moments = useAtomValue(momentsAtom);
  const generation = useAIGeneration({
    messages,
    contact,
    moments,
    profile,
    // These functions need not be memoized, because `useAIGeneration` always calls the latest ones.
    stateHandlers: createChatScreenStateSetters(chat),
    callbacks: {
      refetchAssets,
      prepareContactForPrompt,
      handleAutoTranslate: (message) =>
        autoTranslate(message, { roleLanguage: contact?.languageCode }),
      forgetRepliesTo: (messageId) => cancelPendingRepliesTo(chat.chatId, messageId),
    },
    syncMultipleMessages: (newMessages) => syncMultipleMessages(chat, newMessages),
  });
  const isReady = isOnline && !isInitialLoading && contact !== undefined;
  const requests = useReplyRequests({ chat, messages, isReady, generation });
  const { requestReply, replaceLastReply, tryAgain } = requests;
  return {
    requests,
    actions: {
      handleGenerate: requestReply,
      retryMessage: replaceLastReply,
      // Repeat the failed request: either replace the last reply, or request the missing reply.
      tryAgain: generation.hasRetryFailed ? replaceLastReply : tryAgain,
      handleGenerateFixedRedPacket: generation.handleGenerateFixedRedPacket,
      recallMessage: (messageId) =>
        recallAndLetRoleReact(chat, messageId, generation.handleRecallReaction),
      errorMsg: generation.errorMsg,
      auditErrorMsg: generation.auditErrorMsg,
      clearErrorMsg: generation.clearErrorMsg,
    },
  };
}
