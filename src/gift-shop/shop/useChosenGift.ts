import { useEffect, useRef, useState } from 'react';
import type { GiftItem } from '../catalogue/records';

/** How long the gift is kept after the sheet has begun to close, so that it stays visible. */
const CLOSING_MS = 300;

/** The state of the sheet with the details of a gift. */
export function useChosenGift() {
  const [item, setItem] = useState<GiftItem>();
  const [show, setShow] = useState(false);
  const clearTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(clearTimer.current), []);

  return {
    item,
    show,
    choose(gift: GiftItem): void {
      clearTimeout(clearTimer.current);
      setItem(gift);
      setShow(true);
    },
    handleCloseSheet(): void {
      setShow(false);
      clearTimeout(clearTimer.current);
      clearTimer.current = setTimeout(() => setItem(undefined), CLOSING_MS);
    },
  };
}
