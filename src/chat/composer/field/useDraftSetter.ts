import type { PrimitiveAtom } from 'jotai';
import { useEffect, useRef, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { atomStore } from '@/core/state';
import { imeCompositionHandler } from '@/platform/text-composition';

/**
 * Returns the text that was inserted before the draft, without the line break after it. Returns
 * undefined after any other change.
 */
function findTextInsertedBeforeDraft(oldDraft: string, newDraft: string): string | undefined {
  if (newDraft === oldDraft || !newDraft.endsWith(oldDraft)) return undefined;
  return newDraft.slice(0, newDraft.length - oldDraft.length).replace(/\n$/, '');
}

/**
 * Returns the function with which the text field and its buttons change the draft. If other code
 * adds text at the beginning of `draftAtom`, this hook also inserts the text into the native field,
 * because phones ignore a new `value` while the user is typing.
 */
export function useDraftSetter(
  draftAtom: PrimitiveAtom<string>,
  field: RefObject<TextInput | null>,
): (text: string) => void {
  /** The draft that the text field already contains, or will contain after the next render. */
  const draftInField = useRef('');
  useEffect(() => {
    draftInField.current = atomStore.get(draftAtom);
    return atomStore.sub(draftAtom, () => {
      const newDraft = atomStore.get(draftAtom);
      const insertedText = findTextInsertedBeforeDraft(draftInField.current, newDraft);
      draftInField.current = newDraft;
      if (insertedText !== undefined) {
        imeCompositionHandler.insertPrefix(field.current, insertedText);
      }
    });
  }, [draftAtom, field]);

  return function setDraft(text) {
    // Update the ref first, so that the subscription does not mistake this change for one by other
    // code.
    draftInField.current = text;
    atomStore.set(draftAtom, text);
  };
}
