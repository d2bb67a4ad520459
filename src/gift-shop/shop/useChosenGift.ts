import { useEffect, useRef, useState } from 'react';
import type { GiftItem } from '../catalogue/records';

/** The sheet needs its gift until it is out of sight. */
const FAREWELL_MS = 300;

/** The gift that the user looks at in the sheet. */
export function useChosenGift() {
  const [item, setItem] = useState<GiftItem>();
  const [show, setShow] = useState(false);
  const farewell = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(farewell.current), []);

  return {
    item,
    show,
    choose(gift: GiftItem): void {
      clearTimeout(farewell.current);
      setItem(gift);
      setShow(true);
    },
    handleCloseSheet(): void {
      setShow(false);
      clearTimeout(farewell.current);
      farewell.current = setTimeout(() => setItem(undefined), FAREWELL_MS);
    },
  };
}
