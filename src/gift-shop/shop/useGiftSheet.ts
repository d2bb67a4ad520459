import { useEffect, useRef, useState } from 'react';
import type { GiftItem } from '../catalogue/records';

/** How long the gift is kept after the sheet has begun to close, so that it stays visible. */
const CLOSING_DURATION_MS = 300;

/** The state of the sheet with the details of a gift. */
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
