import { useState } from 'react';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import { fillColors, hasColors, isSameCustomBubbleStyle, type ColorField } from './customColors';

/** Manages unsaved changes to the custom colours. The argument has the chat's saved colours. */
export function useCustomColors(savedColors: CustomBubbleStyle = {}) {
  const [edits, setEdits] = useState<CustomBubbleStyle>();
  const chosen = edits ?? savedColors;
  return {
    /** Only the colours that were set explicitly. */
    chosen,
    /** All six colours, with defaults for those that are not set. */
    shown: fillColors(chosen),
    /**
     * A reset counts as a change even if the colours equal the defaults, because plain bubbles may
     * look different in the current theme.
     */
    hasChanges:
      !isSameCustomBubbleStyle(chosen, savedColors) ||
      (hasColors(savedColors) && !hasColors(chosen)),
    setColor: (field: ColorField, color: string) => setEdits({ ...chosen, [field]: color }),
    reset: () => setEdits({}),
    discard: () => setEdits(undefined),
  };
}
