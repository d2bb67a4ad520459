import type { PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { atomStore } from '@/core/state';
import { isWeb } from '@/platform/device';
import { imeCompositionHandler } from '@/platform/text-composition';
import { focusAndOpenKeyboard } from '@/ui/kit';
import { deleteWholeMention } from '../mentions/roleMentions';
import type { TextSelection } from './composerFieldProps';

/**
 * The delay before the text field gets the focus, in milliseconds. By then, the field has mounted,
 * and any modal in front of it has closed.
 */
const FOCUS_DELAY_MS = 100;

/**
 * Returns the text that was put back at the start of the draft, for example because moderation has
 * refused the text. Returns undefined after any other change.
 */
function findTextInsertedAtStart(oldDraft: string, newDraft: string): string | undefined {
  if (newDraft === oldDraft || !newDraft.endsWith(oldDraft)) return undefined;
  return newDraft.slice(0, newDraft.length - oldDraft.length).replace(/\n$/, '');
}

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
 * Returns a function that sets the draft.
 *
 * The chat can also insert a text at the start of the draft while the user is typing: a text that
 * moderation has refused, or that could not be sent. Phones ignore a new `value` at that moment, so
 * this hook inserts the text into the native field.
 */
function useSetDraft(draft: PrimitiveAtom<string>, field: RefObject<TextInput | null>) {
  /**
   * The draft that the native text field contains. If the draft in the atom differs, other code has
   * changed it, and the field must be updated.
   */
  const knownDraft = useRef('');
  useEffect(() => {
    knownDraft.current = atomStore.get(draft);
    return atomStore.sub(draft, () => {
      const newDraft = atomStore.get(draft);
      const insertedText = findTextInsertedAtStart(knownDraft.current, newDraft);
      knownDraft.current = newDraft;
      if (insertedText !== undefined)
        imeCompositionHandler.insertPrefix(field.current, insertedText);
    });
  }, [draft, field]);

  return (text: string) => {
    knownDraft.current = text;
    atomStore.set(draft, text);
  };
}

interface ComposerTextOptions {
  draft: PrimitiveAtom<string>;
  /** The names that the user can mention with "@". */
  mentions?: readonly string[];
  onKeystroke: () => void;
}

/**
 * Returns functions that change the draft and the cursor. Does not subscribe to the draft, so that
 * the composer does not re-render for each keystroke.
 */
export function useComposerText({ draft, mentions = [], onKeystroke }: ComposerTextOptions) {
  const field = useRef<TextInput>(null);
  /**
   * The position to which the app has moved the cursor. Undefined once the user has moved the
   * cursor.
   */
  const [selection, setSelection] = useState<TextSelection>();
  const cursor = useRef(0);
  const setDraft = useSetDraft(draft, field);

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
      const text = atomStore.get(draft);
      const { start, end } = getInsertRange(text, cursor.current, inserted);
      setDraft(text.slice(0, start) + inserted + text.slice(end));
      placeCursor(start + inserted.length - cursorFromEnd);
    },
    /** Call this when the text of the native field has changed. */
    change(newText: string) {
      const text = atomStore.get(draft);
      // Phones also report changes that the app itself has made to the field. Ignore these changes.
      if (newText === text) return;
      const withoutMention = deleteWholeMention(text, newText, mentions);
      setDraft(withoutMention?.text ?? newText);
      if (withoutMention) placeCursor(withoutMention.cursor);
      onKeystroke();
    },
    moveCursor({ end }: TextSelection) {
      cursor.current = end;
      setSelection(undefined);
    },
    /** Returns the draft after the keyboard has completed or corrected the last word. */
    getFinishedText: () => imeCompositionHandler.finishText(field.current, atomStore.get(draft)),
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
    restoreText: (text: string) =>
      atomStore.set(draft, (newerText) => [text, newerText].filter(Boolean).join('\n')),
    focusSoon() {
      // Browsers open the keyboard only if the field gets focus during the press itself.
      if (isWeb) field.current?.focus();
      setTimeout(() => focusAndOpenKeyboard(field.current), FOCUS_DELAY_MS);
    },
  };
}

export type ComposerText = ReturnType<typeof useComposerText>;
