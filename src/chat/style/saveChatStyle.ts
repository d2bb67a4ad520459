import { tellOnce } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import {
  updateConversationPersonalization,
  type ChatDetails,
  type ChatPersonalization,
} from '@/store/sync';

/** Saves what is given of a conversation's style, and has every bubble follow. */
export async function saveChatStyle(cid: string, changes: ChatPersonalization): Promise<void> {
  await updateConversationPersonalization({ cid, ...changes });
  const queryKey = [queryKeys.chatDetails, cid];
  queryClient.setQueryData<ChatDetails>(queryKey, (known) => known && { ...known, ...changes });
  await queryClient.invalidateQueries({ queryKey });
}

export const tellSaveFailure = (failure: unknown): void => tellOnce(failure, i18n.t('保存失败'));
