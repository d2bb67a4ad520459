import type { PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { atomStore } from '@/core/state';
import { isWeb } from '@/platform/device';
import { imeCompositionHandler } from '@/platform/text-composition';
import { focusAndOpenKeyboard } from '@/ui/kit';
import { deleteWholeMention } from '../mentions/roleMentions';
import type { TextSelection } from './composerFieldProps';

/** After this delay, the text field has mounted, and any modal in front of it has closed. */
const FOCUS_DELAY_MS = 100;

/**
 * Returns the range of the draft that an inserted text replaces. The range is empty, unless a
 * mention replaces the "@" that the user has typed.
 */
function getInsertRange(draft: string, cursor: number, inserted: string): TextSelection {
  const end = Math.min(cursor, draft.length);
  if (!inserted.startsWith('@')) return { start: end, end };
  // In browsers, `cursor` can be outdated: the user has just typed "@" at the end, but `cursor` is
  // still the position before it. If so, use the end of the draft.
  const mentionEnd = draft.slice(end) === '@' ? draft.length : end;
  // A mention already contains an "@", so replace the "@" that the user has typed.
  const hasTypedAt = draft[mentionEnd - 1] === '@';
  return { start: hasTypedAt ? mentionEnd - 1 : mentionEnd, end: mentionEnd };
}

/**
 * Returns the text that was inserted before the draft, without the line break after it. Returns
 * undefined after any other change.
 */
function findTextInsertedBeforeDraft(oldDraft: string, newDraft: string): string | undefined {
  if (newDraft === oldDraft || !newDraft.endsWith(oldDraft)) return undefined;
  return newDraft.slice(0, newDraft.length - oldDraft.length).replace(/\n$/, '');
}

/**
 * Returns a function that sets the draft. Also updates the text field when other code adds text at
 * the beginning of the draft.
 *
 * Texts that could not be sent (`restoreText`) or that moderation has refused
 * (`MessageTextsRefusedByModeration`) return to the draft in this way. While the user is typing,
 * phones ignore a new `value` of the text field, so this hook inserts the text directly into the
 * native text field.
 */
function useSetDraft(draftAtom: PrimitiveAtom<string>, field: RefObject<TextInput | null>) {
  /** The last known draft. If the atom contains another one, other code has changed it. */
  const knownDraft = useRef('');
  useEffect(() => {
    knownDraft.current = atomStore.get(draftAtom);
    return atomStore.sub(draftAtom, () => {
      const newDraft = atomStore.get(draftAtom);
      const insertedText = findTextInsertedBeforeDraft(knownDraft.current, newDraft);
      knownDraft.current = newDraft;
      if (insertedText !== undefined) {
        imeCompositionHandler.insertPrefix(field.current, insertedText);
      }
    });
  }, [draftAtom, field]);

  return (text: string) => {
    knownDraft.current = text;
    atomStore.set(draftAtom, text);
  };
}

interface ComposerTextOptions {
  /** Holds the text that the user is writing. */
  draftAtom: PrimitiveAtom<string>;
  /** The names that the user can mention with "@". */
  mentions?: readonly string[];
  onKeystroke: () => void;
}

/**
 * Returns functions that change the draft and the cursor. Does not subscribe to the draft, so that
 * the composer does not re-render for each keystroke.
 */
export function useComposerText({ draftAtom, mentions = [], onKeystroke }: ComposerTextOptions) {
  const field = useRef<TextInput>(null);
  /**
   * The position to which the app has moved the cursor. Undefined once the user has moved the
   * cursor.
   */
  const [selection, setSelection] = useState<TextSelection>();
  const cursor = useRef(0);
  const setDraft = useSetDraft(draftAtom, field);

  const placeCursor = (position: number) => {
    cursor.current = position;
    setSelection({ start: position, end: position });
  };

  return {
    field,
    selection,
    /**
     * Inserts a text at the cursor, and moves the cursor to `cursorFromEnd` characters before the
     * end of the inserted text.
     */
    insert(inserted: string, cursorFromEnd = 0) {
      const draft = atomStore.get(draftAtom);
      const { start, end } = getInsertRange(draft, cursor.current, inserted);
      setDraft(draft.slice(0, start) + inserted + draft.slice(end));
      placeCursor(start + inserted.length - cursorFromEnd);
    },
    /** Call this when the text of the native field has changed. */
    change(newText: string) {
      const draft = atomStore.get(draftAtom);
      // Phones also report changes that the app itself has made to the field. Ignore these changes.
      if (newText === draft) return;
      const withoutMention = deleteWholeMention(draft, newText, mentions);
      setDraft(withoutMention?.text ?? newText);
      if (withoutMention) placeCursor(withoutMention.cursor);
      onKeystroke();
    },
    moveCursor({ end }: TextSelection) {
      cursor.current = end;
      setSelection(undefined);
    },
    /** Returns the draft after the keyboard has completed or corrected the last word. */
    getFinishedText: () =>
      imeCompositionHandler.finishText(field.current, atomStore.get(draftAtom)),
    /**
     * Clears the draft after its text was sent. Text that the user has typed in the meantime stays
     * in the native field, which then reports it through `change` as the new draft.
     */
    removeSentText(sentText: string) {
      imeCompositionHandler.removePrefix(field.current, sentText);
      setDraft('');
      setSelection(undefined);
      cursor.current = 0;
    },
    /** If a text could not be sent, puts it back into the draft, before any newer text. */
    restoreText(text: string) {
      // Do not insert the text into the native field here. If the user has opened another chat in the
      // meantime, the field contains the draft of that chat.
      atomStore.set(draftAtom, (newerText) => (newerText ? `${text}\n${newerText}` : text));
    },
    /** Focuses the text field as soon as it is visible, and opens the keyboard. */
    focusSoon() {
      // Browsers open the keyboard only if the field gets focus during the press itself.
      if (isWeb) field.current?.focus();
      setTimeout(() => focusAndOpenKeyboard(field.current), FOCUS_DELAY_MS);
    },
  };
}

export type ComposerText = ReturnType<typeof useComposerText>;
