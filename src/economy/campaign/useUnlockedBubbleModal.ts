import { useEffect, useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { applyBubbleToAllChats, getAllConversationIds } from './applyBubbleToAllChats';

/**
 * The delay before the modal opens, so that the user first sees the new check-in on the campaign's
 * card.
 */
const MODAL_OPEN_DELAY_MS = 250;

/** The state of the open modal. */
interface BubbleModalState {
  bubbleId: string;
  /** Aborted when the modal closes. */
  controller: AbortController;
}

/**
 * Controls the modal that shows a chat bubble (a style for messages) after a check-in has unlocked
 * it. In the modal, the user can apply the bubble to all chats.
 */
export function useUnlockedBubbleModal() {
  /** Undefined while the modal is closed. */
  const [opening, setOpening] = useState<BubbleModalState>();
  // Abort the signal when the modal closes or the user leaves the screen.
  useEffect(() => () => opening?.controller.abort(), [opening]);
  const [isApplying, setIsApplying] = useState(false);
  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(openTimer.current), []);

  const close = () => setOpening(undefined);

  /** Applies the bubble to all chats, and shows the result in a toast. Never rejects. */
  async function applyBubble(): Promise<void> {
    const cids = getAllConversationIds();
    if (!opening || cids.length === 0) {
      close();
      return;
    }
    const signal = getSessionSignal();
    const modalSignal = opening.controller.signal;
    setIsApplying(true);
    try {
      await applyBubbleToAllChats(opening.bubbleId, cids);
      if (signal.aborted) return;
      toast.success(i18n.t('保存成功'), { id: 'mid-autumn-bubble-apply-success' });
      if (!modalSignal.aborted) close();
    } catch (error) {
      logger.error('中秋气泡套用失败:', error);
      if (signal.aborted) return;
      const id = 'mid-autumn-bubble-apply-failed';
      // An open modal covers the toasts of the screen, so show the toast inside the modal.
      const options = modalSignal.aborted ? { id } : { id, providerKey: MODAL_TOAST_PROVIDER_KEY };
      toast.error(i18n.t('保存失败'), options);
    } finally {
      setIsApplying(false);
    }
  }

  return {
    isOpen: opening !== undefined,
    isApplying,
    close,
    handleApplyUnlockedBubble: () => void applyBubble(),
    /** Opens the modal for the chat bubble with this id. */
    offer(bubbleId: string): void {
      clearTimeout(openTimer.current);
      const open = () => setOpening({ bubbleId, controller: new AbortController() });
      openTimer.current = setTimeout(open, MODAL_OPEN_DELAY_MS);
    },
  };
}
