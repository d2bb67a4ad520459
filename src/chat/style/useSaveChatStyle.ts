import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted, sendInOrderPerRecord } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { toast } from '@/platform/toast';
import { changeChatStyle, type ChatDetails, type ChatPersonalization } from '@/store/sync';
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
    await changeChatStyle(cid, changes);
    queryClient.setQueryData<ChatDetails>(
      queryKey,
      (cachedDetails) => cachedDetails && { ...cachedDetails, ...changes },
    );
  });
  void queryClient.invalidateQueries({ queryKey });
}

/**
 * Provides a function that saves the style selected on a screen. `change` is the change that saves
 * this style, or undefined while no style is selected.
 */
export function useSaveChatStyle(cid: string | undefined, change: ChatStyleChange | undefined) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const [isSaving, setIsSaving] = useState(false);
  const selectedStyle = JSON.stringify(change?.changes);
  const latestSelectedStyle = useRef(selectedStyle);
  useLayoutEffect(() => {
    latestSelectedStyle.current = selectedStyle;
  });

  /**
   * Saves the selected style, and shows the result in a toast. After a success, calls `leave`,
   * unless the user has already left the screen or selected another style. Never rejects.
   */
  async function save(leave: () => void): Promise<void> {
    if (!cid || !change) return;
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
    setIsSaving(true);
    try {
      await rejectIfAborted(signal, saveChatStyle(cid, change.changes));
    } catch (error) {
      showErrorToast(error, t('保存失败'));
      return;
    } finally {
      setIsSaving(false);
    }
    change.onAccepted();
    toast.success(t('保存成功'));
    const isSavedStyleStillSelected = latestSelectedStyle.current === selectedStyle;
    if (isSavedStyleStillSelected && isStillCurrent()) leave();
  }

  return { isSaving, canSave: Boolean(cid && change) && !isSaving, save };
}
