import { useEffect, useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { applyToAllChats, getAllCids } from './applyToAllChats';

const PAUSE_MS = 250;

/** The bubble that a check-in has unlocked, and the dialog that offers it. */
export function useUnlockedBubble() {
  const [isOpen, setIsOpen] = useState(false);
  const [isApplying, setIsApplying] = useState(false);
  const itemId = useRef<string>(undefined);
  // Work that outlives its dialog must not close a later one.
  const opening = useRef(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  function close(): void {
    opening.current += 1;
    setIsOpen(false);
  }

  async function handleApplyUnlockedBubble(): Promise<void> {
    const cids = getAllCids();
    if (!itemId.current || cids.length === 0) {
      close();
      return;
    }
    const signal = getSessionSignal();
    const dialog = opening.current;
    const isSameDialog = () => dialog === opening.current;
    setIsApplying(true);
    try {
      await applyToAllChats(itemId.current, cids);
      if (!signal.aborted) {
        toast.success(i18n.t('保存成功'), { id: 'mid-autumn-bubble-apply-success' });
        if (isSameDialog()) close();
      }
    } catch (error) {
      logger.error('中秋气泡套用失败:', error);
      if (!signal.aborted) {
        toast.error(i18n.t('保存失败'), {
          id: 'mid-autumn-bubble-apply-failed',
          // An open dialog hides what is said below it.
          ...(isSameDialog() && { providerKey: MODAL_TOAST }),
        });
      }
    }
    setIsApplying(false);
  }

  return {
    isOpen,
    isApplying,
    close,
    handleApplyUnlockedBubble: () => void handleApplyUnlockedBubble(),
    offer(unlockedId: string): void {
      itemId.current = unlockedId;
      timer.current = setTimeout(() => setIsOpen(true), PAUSE_MS);
    },
  };
}
