import { showErrorToast } from '@/core/api';
import { sendInOrder } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import {
  updateConversationPersonalization,
  type ChatDetails,
  type ChatPersonalization,
} from '@/store/sync';

/**
 * Saves changes to a conversation's style on the server, and updates the cached style that the
 * bubbles use. Sends the requests for a conversation one after another, so that the last choice of
 * the user is saved last. Rejects if the request fails.
 */
export async function saveChatStyle(cid: string, changes: ChatPersonalization): Promise<void> {
  const queryKey = [queryKeys.chatDetails, cid];
  await sendInOrder(queryKey.join(), async () => {
    const { readStyleItemId } = queryClient.getQueryData<ChatDetails>(queryKey) ?? {};
    await updateConversationPersonalization({ cid, readStyleItemId, ...changes });
    queryClient.setQueryData<ChatDetails>(
      queryKey,
      (cachedDetails) => cachedDetails && { ...cachedDetails, ...changes },
    );
  });
  void queryClient.invalidateQueries({ queryKey });
}

export const showSaveError = (failure: unknown): void =>
  showErrorToast(failure, i18n.t('保存失败'));
