import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted, sendInOrderPerRecord } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { toast } from '@/platform/toast';
import {
  getChatDetails,
  updateConversationPersonalization,
  type ChatDetails,
  type ChatPersonalization,
} from '@/store/sync';
import { useScreenTaskStarter } from '@/ui/kit';

export interface ChatStyleChange {
  changes: ChatPersonalization;
  /** Called when the server has accepted the change, even if the user has left the screen. */
  onAccepted: () => void;
}

/**
 * Waits until earlier changes are sent, so that the user's last choice is saved last. Rejects if a
 * request fails.
 */
async function saveChatStyle(cid: string, changes: ChatPersonalization): Promise<void> {
  const queryKey = [queryKeys.chatDetails, cid];
  await sendInOrderPerRecord(`chat style ${cid}`, async () => {
    // Requests that change the bubbles also contain the read-receipt style. Fetch this style instead
    // of using the cached one, because the user may have changed it on another device.
    const isBubbleChange = !('readStyleItemId' in changes);
    const { readStyleItemId } = isBubbleChange ? await getChatDetails(cid) : changes;
    await updateConversationPersonalization({ cid, ...changes, readStyleItemId });
    queryClient.setQueryData<ChatDetails>(
      queryKey,
      (cachedDetails) => cachedDetails && { ...cachedDetails, ...changes },
    );
  });
  void queryClient.invalidateQueries({ queryKey });
}

/**
 * `selection` is the style that is selected on the screen. If the user selects another style during
 * a save, the screen stays open, so that the new selection is not lost.
 */
export function useSaveChatStyle(cid: string | undefined, selection: unknown) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const [isSaving, setIsSaving] = useState(false);
  const latestSelection = useRef(selection);
  useLayoutEffect(() => {
    latestSelection.current = selection;
  });

  /**
   * Saves a change, and shows the result in a toast. After a success, calls `leave`, unless the user
   * has already left the screen or selected another style. Never rejects.
   */
  async function save({ changes, onAccepted }: ChatStyleChange, leave: () => void): Promise<void> {
    if (!cid) return;
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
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
    // `selection` is the style from the start of the save. `latestSelection` is the current one.
    const isSelectionSaved = latestSelection.current === selection;
    if (isSelectionSaved && isStillCurrent()) leave();
  }

  return { isSaving, save };
}

export type ChatStyleSaver = ReturnType<typeof useSaveChatStyle>;
