import type { PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import type { TextSelection } from './composerFieldProps';

/** Tracks the cursor of the text field, and moves it after the app has changed the draft. */
export function useDraftCursor(draftAtom: PrimitiveAtom<string>) {
  /** Infinity means the end of the draft. A ref, because typing must not re-render the composer. */
  const position = useRef(Infinity);
  const [selection, setSelection] = useState<TextSelection>();

  const moveToEnd = () => {
    position.current = Infinity;
    setSelection(undefined);
  };
  useEffect(() => {
    // React runs this cleanup when the composer shows the draft of another chat.
    return () => moveToEnd();
  }, [draftAtom]);

  return {
    /** Where the text field must place its cursor. Undefined while the user controls the cursor. */
    selection,
    getPosition: (draft: string): number => Math.min(position.current, draft.length),
    moveTo(newPosition: number) {
      position.current = newPosition;
      setSelection({ start: newPosition, end: newPosition });
    },
    moveToEnd,
    /** Call this when the text field reports that its cursor has moved. */
    handleMove({ end }: TextSelection) {
      position.current = end;
      setSelection(undefined);
    },
  };
}
