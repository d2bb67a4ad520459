import { useState } from 'react';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import {
  addDefaultColors,
  hasCustomColors,
  isSameCustomBubbleStyle,
  type BubbleColorField,
} from './customColors';

/**
 * Holds the user's changes to the custom colours until they are saved. `savedColors` are the
 * colours that the chat currently uses.
 */
export function useCustomColors(savedColors: CustomBubbleStyle = {}) {
  const [edits, setEdits] = useState<CustomBubbleStyle>();
  const chosen = edits ?? savedColors;
  return {
    /** The saved colours and the user's changes, without defaults for missing colours. */
    chosen,
    /** All six colours, with the default for each missing colour. */
    shown: addDefaultColors(chosen),
    /**
     * Also true after a reset to the default colours, even if the editor shows the same colours as
     * before: bubbles without custom colours may look different from the editor's defaults.
     */
    hasChanges:
      !isSameCustomBubbleStyle(chosen, savedColors) ||
      (hasCustomColors(savedColors) && !hasCustomColors(chosen)),
    setColor: (field: BubbleColorField, color: string) => setEdits({ ...chosen, [field]: color }),
    reset: () => setEdits({}),
    discard: () => setEdits(undefined),
  };
}
