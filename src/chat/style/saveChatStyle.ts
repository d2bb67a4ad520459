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
 * Saves what is given of a conversation's style, and has every bubble follow. What was chosen last
 * also reaches the server last.
 */
export async function saveChatStyle(cid: string, changes: ChatPersonalization): Promise<void> {
  const queryKey = [queryKeys.chatDetails, cid];
  await sendInOrder(queryKey.join(), async () => {
    const { readStyleItemId } = queryClient.getQueryData<ChatDetails>(queryKey) ?? {};
    await updateConversationPersonalization({ cid, readStyleItemId, ...changes });
    queryClient.setQueryData<ChatDetails>(queryKey, (known) => known && { ...known, ...changes });
  });
  void queryClient.invalidateQueries({ queryKey });
}

export const tellSaveFailure = (failure: unknown): void =>
  showErrorToast(failure, i18n.t('保存失败'));
