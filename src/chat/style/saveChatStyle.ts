import { queryClient, queryKeys } from '@/core/query';
import { getServerWords } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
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

/** The API client has already told the user what the server said. */
export function tellSaveFailure(failure: unknown): void {
  if (!getServerWords(failure)) toast.error(i18n.t('保存失败'));
}
