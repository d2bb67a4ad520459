import { useState } from 'react';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { fillColors, hasColors, isSameCustomBubbleStyle, type ColorField } from './customColors';

/** The colours that the user is mixing, beginning with those that the chat has. */
export function useOwnColors(inUse: CustomBubbleStyle = {}) {
  const [edits, setEdits] = useState<CustomBubbleStyle>();
  const chosen = edits ?? inUse;
  return {
    /** Only what has been chosen. */
    chosen,
    /** All six. */
    shown: fillColors(chosen),
    /** Having none is a change too: the theme's own colours may differ from the first six. */
    hasChanges: !isSameCustomBubbleStyle(chosen, inUse) || (hasColors(inUse) && !hasColors(chosen)),
    setColor: (field: ColorField, color: string) => setEdits({ ...chosen, [field]: color }),
    reset: () => setEdits({}),
    discard: () => setEdits(undefined),
  };
}
