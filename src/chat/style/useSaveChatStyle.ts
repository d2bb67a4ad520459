import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import {
  getSessionSignal,
  rejectIfAborted,
  sendAfterEarlierRequestsForRecord,
} from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { toast } from '@/platform/toast';
import {
  updateConversationPersonalization,
  type ChatDetails,
  type ChatPersonalization,
} from '@/store/sync';
import { useScreenTaskStarter } from '@/ui/kit';

/**
 * Saves changes to a conversation's style on the server, and updates the cached style that the
 * bubbles use. Requests are sent one after another, so that the user's last choice is saved last.
 * Rejects if the request fails.
 */
async function saveChatStyle(cid: string, changes: ChatPersonalization): Promise<void> {
  const queryKey = [queryKeys.chatDetails, cid];
  await sendAfterEarlierRequestsForRecord(queryKey.join(), async () => {
    const { readStyleItemId } = queryClient.getQueryData<ChatDetails>(queryKey) ?? {};
    await updateConversationPersonalization({ cid, readStyleItemId, ...changes });
    queryClient.setQueryData<ChatDetails>(
      queryKey,
      (cachedDetails) => cachedDetails && { ...cachedDetails, ...changes },
    );
  });
  void queryClient.invalidateQueries({ queryKey });
}

export interface ChatStyleSettingsToSave {
  changes: ChatPersonalization;
  /** Called after the server has accepted the changes, even if the user has left the screen. */
  handleSaved: () => void;
}

/**
 * Lets a screen save the style of a chat. Shows the result in a toast. While `cid` is undefined,
 * saving does nothing.
 */
export function useSaveChatStyle(cid: string | undefined) {
  const { t } = useTranslation();
  const beginTask = useScreenTaskStarter();
  const [isSaving, setIsSaving] = useState(false);
  return {
    isSaving,
    /**
     * Call this when the user selects another style while a save is in progress. Otherwise, the
     * screen would close after the save, and the new selection would be lost.
     */
    keepScreenOpen: () => void beginTask(),
    /**
     * Saves a style, and then calls `next`, for example to close the screen. Does not call `next`
     * if the save fails or the user has left the screen. Never rejects.
     */
    async save({ changes, handleSaved }: ChatStyleSettingsToSave, next: () => void): Promise<void> {
      if (!cid) return;
      const signal = getSessionSignal();
      const { isStillCurrent } = beginTask();
      setIsSaving(true);
      try {
        await rejectIfAborted(signal, saveChatStyle(cid, changes));
        handleSaved();
        toast.success(t('保存成功'));
        if (isStillCurrent()) next();
      } catch (error) {
        showErrorToast(error, t('保存失败'));
      } finally {
        setIsSaving(false);
      }
    },
  };
}

export type ChatStyleSaver = ReturnType<typeof useSaveChatStyle>;
