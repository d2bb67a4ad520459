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

interface OfferedBubble {
  id: string;
  /** Aborted when the modal that offers the bubble closes. */
  closing: AbortController;
}

/**
 * Controls the modal that shows a chat bubble (a style for messages) after a check-in has unlocked
 * it. In the modal, the user can apply the bubble to all chats.
 */
export function useUnlockedChatBubbleModal() {
  /** Undefined while the modal is closed. */
  const [offered, setOffered] = useState<OfferedBubble>();
  const [isApplying, setIsApplying] = useState(false);

  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(openTimer.current), []);

  function offer(id: string): void {
    const open = () => setOffered({ id, closing: new AbortController() });
    clearTimeout(openTimer.current);
    openTimer.current = setTimeout(open, MODAL_OPEN_DELAY_MS);
  }

  function close(): void {
    offered?.closing.abort();
    setOffered(undefined);
  }

  /**
   * Applies the bubble to all chats, shows the result in a toast, and closes the modal. After a
   * failure, the modal stays open, so that the user can try again. Never rejects.
   */
  async function handleApplyUnlockedBubble(): Promise<void> {
    const cids = getServerIdsOfAllChats();
    if (!offered || cids.length === 0) {
      close();
      return;
    }
    const session = getSessionSignal();
    setIsApplying(true);
    try {
      await rejectIfAborted(session, applyMessageBubbleStyleToChats(offered.id, cids));
      toast.success(i18n.t('保存成功'), { id: 'mid-autumn-bubble-apply-success' });
      if (!offered.closing.signal.aborted) close();
    } catch (error) {
      if (session.aborted) return;
      logger.error('中秋气泡套用失败:', error);
      // An open modal covers the toasts of the screen, so show the toast inside the modal.
      const isModalClosed = offered.closing.signal.aborted;
      const host = isModalClosed ? {} : { providerKey: MODAL_TOAST_PROVIDER_KEY };
      toast.error(i18n.t('保存失败'), { id: 'mid-autumn-bubble-apply-failed', ...host });
    } finally {
      setIsApplying(false);
    }
  }

  return { isOpen: offered !== undefined, isApplying, offer, close, handleApplyUnlockedBubble };
}
