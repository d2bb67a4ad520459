import { useState } from 'react';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { fillColors, hasColors, isSameCustomBubbleStyle, type ColorField } from './customColors';

/**
 * Holds the changes to the custom colours until they are saved. `savedColors` are those of the
 * chat.
 */
export function useCustomColors(savedColors: CustomBubbleStyle = {}) {
  const [edits, setEdits] = useState<CustomBubbleStyle>();
  const chosen = edits ?? savedColors;
  return {
    /** Only the colours that are saved or that the user has picked. */
    chosen,
    /** All six colours, with the defaults for missing ones. */
    shown: fillColors(chosen),
    /**
     * A reset to the defaults can be saved even if the colours look the same, because bubbles
     * without custom colours may look different.
     */
    hasChanges:
      !isSameCustomBubbleStyle(chosen, savedColors) ||
      (hasColors(savedColors) && !hasColors(chosen)),
    setColor: (field: ColorField, color: string) => setEdits({ ...chosen, [field]: color }),
    reset: () => setEdits({}),
    discard: () => setEdits(undefined),
  };
}
