import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted, sendInOrderPerRecord } from '@/core/events';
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
  await sendInOrderPerRecord(`chat style ${cid}`, async () => {
    // Also send the chat's current read-receipt style when only the bubbles change. If that style
    // is not cached, it can be left out, because the server keeps the values of missing fields.
    const { readStyleItemId } = queryClient.getQueryData<ChatDetails>(queryKey) ?? {};
    await updateConversationPersonalization({ cid, readStyleItemId, ...changes });
    queryClient.setQueryData<ChatDetails>(
      queryKey,
      (cachedDetails) => cachedDetails && { ...cachedDetails, ...changes },
    );
  });
  void queryClient.invalidateQueries({ queryKey });
}

/** A change to a chat's style, and a callback for when the server has accepted the change. */
export interface ChatStyleChange {
  changes: ChatPersonalization;
  /** Called when the server has accepted the change, even if the user has left the screen. */
  onAccepted: () => void;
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
    keepScreenOpen(): void {
      // Begin a new task, so that the running save does not call `leave` when it ends.
      beginTask();
    },
    /**
     * Saves a change. After a success, calls `onAccepted`, and then `leave`, which closes the
     * screen or switches to another tab of the screen. Does not call `leave` if the user has
     * already left the screen or selected another style. After a failure, shows an error and calls
     * neither. Never rejects.
     */
    async save({ changes, onAccepted }: ChatStyleChange, leave: () => void): Promise<void> {
      if (!cid) return;
      const signal = getSessionSignal();
      const { isStillCurrent } = beginTask();
      setIsSaving(true);
      try {
        await rejectIfAborted(signal, saveChatStyle(cid, changes));
      } catch (error) {
        showErrorToast(error, t('保存失败'));
        return;
      } finally {
        setIsSaving(false);
      }
      onAccepted();
      toast.success(t('保存成功'));
      if (isStillCurrent()) leave();
    },
  };
}

export type ChatStyleSaver = ReturnType<typeof useSaveChatStyle>;
