import { useState } from 'react';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';

/** Begins with the style that the chat has; after that only the user's presses change it. */
export function useReceiptChoice(inUse: ReadReceiptStyleKey, isKnown: boolean) {
  const [start, setStart] = useState<ReadReceiptStyleKey>();
  const [pressed, select] = useState<ReadReceiptStyleKey>();
  if (!start && isKnown) setStart(inUse);
  return { selected: pressed ?? start ?? inUse, select };
}
