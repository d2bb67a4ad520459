import type { PrimitiveAtom } from 'jotai';
import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { atomStore } from '@/core/state';
import { imeCompositionHandler } from '@/platform/text-composition';

/** The text fields of the open composers, by the draft that they show. */
const fieldsByDraft = new Map<PrimitiveAtom<string>, RefObject<TextInput | null>>();

/** Call this when a field shows a draft. Call the returned function when it no longer does. */
export function connectFieldToDraft(
  field: RefObject<TextInput | null>,
  draftAtom: PrimitiveAtom<string>,
): () => void {
  fieldsByDraft.set(draftAtom, field);
  return () => void fieldsByDraft.delete(draftAtom);
}

/** Puts texts that could not be sent into the composer, above the text that the user is writing. */
export function insertAboveDraft(
  draftAtom: PrimitiveAtom<string>,
  unsentTexts: readonly string[],
): void {
  const inserted = unsentTexts.join('\n');
  atomStore.set(draftAtom, (written) => [inserted, written].filter(Boolean).join('\n'));
  // Phones ignore a new `value` while the user is typing, so also change the native field.
  const fieldRef = fieldsByDraft.get(draftAtom);
  if (fieldRef) imeCompositionHandler.insertPrefix(fieldRef.current, inserted);
}
