import { useState } from 'react';
import type { CustomBubbleStyle } from '../chatStyle';
import { fillColors, isSameCustomBubbleStyle, type ColorField } from './customColors';

/** The colours that the user is mixing, beginning with those that the chat has. */
export function useOwnColors(inUse: CustomBubbleStyle = {}) {
  const [edits, setEdits] = useState<CustomBubbleStyle>();
  const chosen = edits ?? inUse;
  return {
    /** Only what has been chosen. */
    chosen,
    /** All six. */
    shown: fillColors(chosen),
    hasChanges: !isSameCustomBubbleStyle(chosen, inUse),
    setColor: (field: ColorField, color: string) => setEdits({ ...chosen, [field]: color }),
    reset: () => setEdits({}),
    discard: () => setEdits(undefined),
  };
}
