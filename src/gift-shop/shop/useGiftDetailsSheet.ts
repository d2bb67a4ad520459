import { useEffect, useRef, useState } from 'react';
import type { GiftItem } from '../catalogue/records';

/** The time for which the gift stays visible after the sheet has begun to close. */
const CLOSING_DURATION_MS = 300;

export function useGiftDetailsSheet() {
  const [gift, setGift] = useState<GiftItem>();
  const [isOpen, setIsOpen] = useState(false);
  const closingTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(closingTimer.current), []);

  return {
    /** The gift in the sheet. Undefined when the sheet has closed. */
    gift,
    isOpen,
    open(nextGift: GiftItem): void {
      clearTimeout(closingTimer.current);
      setGift(nextGift);
      setIsOpen(true);
    },
    handleCloseSheet(): void {
      setIsOpen(false);
      clearTimeout(closingTimer.current);
      closingTimer.current = setTimeout(() => setGift(undefined), CLOSING_DURATION_MS);
    },
  };
}
