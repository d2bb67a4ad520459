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
 * Saves changes to a conversation's style, and updates the cache, from which the bubbles take their
 * style. Requests for the same conversation are sent one after the other, so that the last choice
 * wins.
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
