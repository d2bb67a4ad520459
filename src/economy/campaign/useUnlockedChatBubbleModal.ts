import { useEffect, useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import {
  applyMessageBubbleStyleToChats,
  getServerIdsOfAllChats,
} from './applyMessageBubbleStyleToChats';

/**
 * The delay before the modal opens, so that the user first sees the new check-in on the campaign's
 * card.
 */
const MODAL_OPEN_DELAY_MS = 250;

/**
 * Controls the modal that shows a chat bubble (a style for messages) after a check-in has unlocked
 * it. In the modal, the user can apply the bubble to all chats.
 */
export function useUnlockedChatBubbleModal() {
  /** The id of the bubble that the modal offers. Undefined while the modal is closed. */
  const [bubbleId, setBubbleId] = useState<string>();
  const [isApplying, setIsApplying] = useState(false);
  const startScreenTask = useScreenTaskStarter();

  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(openTimer.current), []);

  /** Opens the modal, which offers to use the new chat bubble in all chats. */
  function offer(newBubbleId: string): void {
    clearTimeout(openTimer.current);
    openTimer.current = setTimeout(() => setBubbleId(newBubbleId), MODAL_OPEN_DELAY_MS);
  }

  function close(): void {
    // If `handleApplyUnlockedBubble` is still running and fails later, this call makes the error
    // toast appear on the screen instead of in the closed modal.
    startScreenTask();
    setBubbleId(undefined);
  }

  /**
   * Applies the bubble to all chats, shows the result in a toast, and closes the modal. After a
   * failure, the modal stays open, so that the user can try again. Never rejects.
   */
  async function handleApplyUnlockedBubble(): Promise<void> {
    const cids = getServerIdsOfAllChats();
    if (!bubbleId || cids.length === 0) {
      close();
      return;
    }
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
    setIsApplying(true);
    try {
      await rejectIfAborted(signal, applyMessageBubbleStyleToChats(bubbleId, cids));
      toast.success(i18n.t('保存成功'), { id: 'mid-autumn-bubble-apply-success' });
      close();
    } catch (error) {
      if (signal.aborted) return;
      logger.error('中秋气泡套用失败:', error);
      // If the modal is still open, it covers the toasts of the screen, so show the toast inside it.
      const host = isStillCurrent() ? { providerKey: MODAL_TOAST_PROVIDER_KEY } : {};
      toast.error(i18n.t('保存失败'), { id: 'mid-autumn-bubble-apply-failed', ...host });
    } finally {
      setIsApplying(false);
    }
  }

  return { isOpen: bubbleId !== undefined, isApplying, offer, close, handleApplyUnlockedBubble };
}
