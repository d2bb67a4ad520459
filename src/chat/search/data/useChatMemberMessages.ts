/*
 * Pages through the messages of one group member by passing a memoised source to the shared paging
 * hook. The memo depends on the member's single values, so a caller may pass a new member object
 * at each render without creating a new source.
 */
import { useMemo } from 'react';
import { MessageRepository } from '@/store/messages';
import { reportSearchFailure } from './reportSearchFailure';
import { useFocusedMessagePages } from './useFocusedMessagePages';

interface ChatMember {
  isCurrentUser: boolean;
  memberId: string;
  /** A role's messages may bear the id of its own conversation. */
  memberCid?: string;
}

/** What one member of a group has said. */
export const useChatMemberMessages = (
  chatId: string,
  { isCurrentUser, memberId, memberCid = '' }: ChatMember,
) =>
  useFocusedMessagePages(
    useMemo(
      () => ({
        load: (cursor) =>
          MessageRepository.getMemberMessages(chatId, {
            isCurrentUser,
            senderIds: [memberId, memberCid],
            cursor,
          }),
        countRows: (messages) => messages.length,
        // The operation name tells in diagnostics whether the first page or a later one failed.
        onFailure: (error, isFirstPage) =>
          reportSearchFailure(
            error,
            isFirstPage ? 'loadMemberMessages' : 'loadMoreMemberMessages',
            chatId,
          ),
      }),
      [chatId, isCurrentUser, memberId, memberCid],
    ),
  );
