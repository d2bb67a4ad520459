/*
 * Wires one chat controller into separate hooks and merges what they return into a single result
 * for the screen. The controller is the shared state: history edits, media updates, replies and
 * sending all receive the same instance. The hooks build on each other, so their order matters:
 * reply requests come first, recognition uses them, and sending takes both.
 */
import { useMemo } from 'react';
import { DEFAULT_REPLY_LANGUAGE_CODE } from '@/ai';
import { useAssets } from '@/core/balance';
import { useProfile } from '@/core/profile';
import { useContact } from '@/roles/contacts';
import { useSummary } from '../summary';
import { createChatHistoryActions, createMediaMessageUpdaters } from './chatHistoryActions';
import { useRecognitionHandlers } from './media/useRecognitionHandlers';
import { useRoleReplies } from './replies/useRoleReplies';
import { useSendHandlers } from './sending/useSendHandlers';
import type { UseChatOptions, UseChatResult } from './types';
import { useChatState } from './useChatState';

/** Opens a 1:1 chat, and returns its state and all its actions. */
export function useChat({
  chatId,
  initialMessageId,
  prepareContactForPrompt,
}: UseChatOptions): UseChatResult {
  const { chat, view, isOnline } = useChatState(chatId, initialMessageId);
  // A changed `chatId` or `initialMessageId` gives a new controller, so `chat` must stay a
  // dependency here, or these actions would keep editing the previous chat.
  const historyActions = useMemo(() => createChatHistoryActions(chat), [chat]);
  const mediaUpdates = useMemo(() => createMediaMessageUpdaters(chat), [chat]);
  const { contact, updateContact } = useContact(chatId);
  const { profile } = useProfile();
  const { assets, refetch: refetchAssets } = useAssets();

  const replies = useRoleReplies({
    chat,
    view,
    isOnline,
    contact,
    refetchAssets,
    prepareContactForPrompt,
  });
  // Roles can read only text, so images and recordings are converted before a reply is requested.
  const recognition = useRecognitionHandlers({
    ...mediaUpdates,
    refetchAssets,
    handleGenerateWithReplyMode: replies.requests.moderateAndFetchReplies,
    languageCode: contact?.languageCode || DEFAULT_REPLY_LANGUAGE_CODE,
  });
  // `balance` is undefined as long as `assets` is missing, which is different from a balance of 0.
  const sendActions = useSendHandlers({
    chat,
    contact,
    profile,
    balance: assets?.asset.balance,
    recognition,
    requests: replies.requests,
  });
  // The last loaded message is the newest only when `hasNewer` is false. With messages a, b and c
  // loaded, this gives the id of c, but undefined if newer ones exist or the list is empty.
  const newestMessageId = view.hasNewer ? undefined : view.messages.at(-1)?.id;
  useSummary({ chatId, contact, newestMessageId, updateContact });

  // Later entries replace earlier ones with the same name, so the order of the spreads matters.
  return {
    ...view,
    ...historyActions,
    ...sendActions,
    ...replies.actions,
    isOnline,
    draft: chat.draft,
    quote: chat.quote,
    retryRecognition: recognition.retryRecognition,
  };
}
