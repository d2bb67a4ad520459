import { useEffect, useRef, useState } from 'react';
import type { GiftItem } from '../catalogue/records';

/** The time for which the gift stays visible after the sheet has begun to close. */
const CLOSING_DURATION_MS = 300;

/** Controls the sheet with the details of a gift. */
export function useGiftSheet() {
  const [item, setItem] = useState<GiftItem>();
  const [show, setShow] = useState(false);
  const closingTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(closingTimer.current), []);

  return {
    item,
    show,
    choose(gift: GiftItem): void {
      clearTimeout(closingTimer.current);
      setItem(gift);
      setShow(true);
    },
    handleCloseSheet(): void {
      setShow(false);
      clearTimeout(closingTimer.current);
      closingTimer.current = setTimeout(() => setItem(undefined), CLOSING_DURATION_MS);
    },
  };
}
