import { useEffect, useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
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
 * The chat bubble that the modal offers. Each opening of the modal creates a new object, so that a
 * finished request can find out whether its modal is still open.
 */
interface UnlockedMessageBubbleStyle {
  bubbleId: string;
}

/**
 * Controls the modal that shows a chat bubble (a style for messages) after a check-in has unlocked
 * it. In the modal, the user can apply the bubble to all chats.
 */
export function useUnlockedBubbleModal() {
  /** Undefined while the modal is closed. */
  const [openOffer, setOpenOffer] = useState<UnlockedMessageBubbleStyle>();
  const [isApplying, setIsApplying] = useState(false);

  // Contains the newest `openOffer`. `handleApplyUnlockedBubble` reads this ref after a request,
  // because the user may have closed the modal in the meantime.
  const currentOffer = useRef<UnlockedMessageBubbleStyle>(undefined);
  useEffect(() => {
    currentOffer.current = openOffer;
    return () => {
      currentOffer.current = undefined;
    };
  }, [openOffer]);

  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(openTimer.current), []);

  return {
    isOpen: openOffer !== undefined,
    isApplying,
    close: () => setOpenOffer(undefined),

    /** Opens the modal, which offers to use the new chat bubble in all chats. */
    offer(bubbleId: string): void {
      clearTimeout(openTimer.current);
      openTimer.current = setTimeout(() => setOpenOffer({ bubbleId }), MODAL_OPEN_DELAY_MS);
    },

    /**
     * Applies the bubble to all chats, and shows the result in a toast. Then closes the modal. After
     * a failure, the modal stays open, so that the user can try again. Never rejects.
     */
    async handleApplyUnlockedBubble(): Promise<void> {
      const appliedOffer = openOffer;
      if (!appliedOffer) return;
      const signal = getSessionSignal();
      setIsApplying(true);
      try {
        const cids = getServerIdsOfAllChats();
        if (cids.length > 0) {
          await rejectIfAborted(
            signal,
            applyMessageBubbleStyleToChats(appliedOffer.bubbleId, cids),
          );
          toast.success(i18n.t('保存成功'), { id: 'mid-autumn-bubble-apply-success' });
        }
        // Do not close the modal of a newer offer.
        setOpenOffer((current) => (current === appliedOffer ? undefined : current));
      } catch (error) {
        if (signal.aborted) return;
        logger.error('中秋气泡套用失败:', error);
        // An open modal covers the toasts of the screen, so show the toast inside the modal.
        const isStillOpen = currentOffer.current === appliedOffer;
        const host = isStillOpen ? { providerKey: MODAL_TOAST_PROVIDER_KEY } : {};
        toast.error(i18n.t('保存失败'), { id: 'mid-autumn-bubble-apply-failed', ...host });
      } finally {
        setIsApplying(false);
      }
    },
  };
}
