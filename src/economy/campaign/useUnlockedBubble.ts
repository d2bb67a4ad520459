import { useEffect, useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import { applyBubbleToAllChats, getAllCids } from './applyBubbleToAllChats';

const OPEN_DELAY_MS = 250;

/**
 * Controls the modal that shows a chat bubble after a check-in has unlocked it. In the modal, the
 * user can apply the bubble to all chats.
 */
export function useUnlockedBubble() {
  const [isOpen, setIsOpen] = useState(false);
  const [isApplying, setIsApplying] = useState(false);
  /** The id of the chat bubble that the modal shows. Set by `offer`. */
  const bubbleId = useRef<string>(undefined);
  // Changes each time that the modal closes. If work that was started in an earlier modal ends
  // later, it compares this id, and does not close a newer modal.
  const modalId = useRef(0);
  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(openTimer.current), []);

  function close(): void {
    modalId.current += 1;
    setIsOpen(false);
  }

  /** Applies the bubble to all chats, and shows the result in a toast. Never rejects. */
  async function applyBubble(): Promise<void> {
    const cids = getAllCids();
    if (!bubbleId.current || cids.length === 0) {
      close();
      return;
    }
    const signal = getSessionSignal();
    const startModalId = modalId.current;
    const isModalStillOpen = () => startModalId === modalId.current;
    setIsApplying(true);
    try {
      await applyBubbleToAllChats(bubbleId.current, cids);
      if (signal.aborted) return;
      toast.success(i18n.t('保存成功'), { id: 'mid-autumn-bubble-apply-success' });
      if (isModalStillOpen()) close();
    } catch (error) {
      logger.error('中秋气泡套用失败:', error);
      if (signal.aborted) return;
      const id = 'mid-autumn-bubble-apply-failed';
      // An open modal covers the toasts of the screen, so show the toast inside the modal.
      const options = isModalStillOpen() ? { id, providerKey: MODAL_TOAST_PROVIDER } : { id };
      toast.error(i18n.t('保存失败'), options);
    } finally {
      setIsApplying(false);
    }
  }

  return {
    isOpen,
    isApplying,
    close,
    handleApplyUnlockedBubble: () => void applyBubble(),
    /** Opens the modal for the chat bubble with this id. */
    offer(unlockedBubbleId: string): void {
      bubbleId.current = unlockedBubbleId;
      openTimer.current = setTimeout(() => setIsOpen(true), OPEN_DELAY_MS);
    },
  };
}
