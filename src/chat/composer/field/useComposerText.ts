import { useSetAtom, type PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { store } from '@/core/state';
import { isWeb } from '@/platform/device';
import { typing } from '@/platform/typing';
import { focusWithKeyboard } from '@/ui/kit';
import { deleteWholeMention } from '../mentions/roleMentions';
import type { TextSelection } from './composerFieldProps';

/**
 * The delay before the text field gets the focus, in milliseconds. By then, the field has mounted,
 * and any modal in front of it has closed.
 */
const FOCUS_DELAY_MS = 100;

interface ComposerTextOptions {
  draft: PrimitiveAtom<string>;
  /** The names that can be mentioned. */
  mentions?: readonly string[];
  /** Called for each keystroke. */
  onWrite: () => void;
}

/**
 * Returns functions that change the draft and the cursor. Does not subscribe to the draft, so that
 * the composer does not re-render for each keystroke. Also handles texts that moderation has
 * refused, which return to the draft.
 */
export function useComposerText({ draft, mentions = [], onWrite }: ComposerTextOptions) {
  const field = useRef<TextInput>(null);
  const setDraft = useSetAtom(draft);
  const [selection, setSelection] = useState<TextSelection>();
  const cursor = useRef(0);
  /**
   * The last draft that this hook has written or seen. If the draft in the atom differs, other code
   * has changed the draft.
   */
  const lastText = useRef('');

  const write = (text: string) => {
    lastText.current = text;
    setDraft(text);
  };

  // A text that moderation refuses is put back at the start of the draft, even while the user is
  // typing. Phones ignore a change of `value` at that moment, so insert the text into the native
  // field as well.
  useEffect(() => {
    lastText.current = store.get(draft);
    return store.sub(draft, () => {
      const previousText = lastText.current;
      const text = store.get(draft);
      lastText.current = text;
      const hasReturnedText = text !== previousText && text.endsWith(previousText);
      if (!hasReturnedText) return;
      const returnedLines = text.slice(0, text.length - previousText.length);
      typing.putBack(field.current, returnedLines.replace(/\n$/, ''));
    });
  }, [draft]);

  const placeCursor = (position: number) => {
    cursor.current = position;
    setSelection({ start: position, end: position });
  };

  /**
   * Inserts a text at the cursor, and moves the cursor to `cursorFromEnd` characters before the end
   * of the inserted text.
   */
  const insert = (inserted: string, cursorFromEnd = 0) => {
    const text = store.get(draft);
    let end = Math.min(cursor.current, text.length);
    let start = end;
    if (inserted.startsWith('@')) {
      // After the user has typed an "@", browsers may not have reported the new cursor position
      // yet.
      if (text.slice(end) === '@') end = text.length;
      // A mention already contains an "@", so it replaces the one that the user has typed.
      start = text[end - 1] === '@' ? end - 1 : end;
    }
    write(text.slice(0, start) + inserted + text.slice(end));
    placeCursor(start + inserted.length - cursorFromEnd);
  };

  return {
    field,
    selection,
    insert,
    /** Handles a change in the text field. */
    change(newText: string) {
      const text = store.get(draft);
      // Phones also call this for changes that the app itself has made.
      if (newText === text) return;
      const withoutMention = deleteWholeMention(text, newText, mentions);
      write(withoutMention?.text ?? newText);
      if (withoutMention) placeCursor(withoutMention.cursor);
      onWrite();
    },
    moveCursor({ end }: TextSelection) {
      cursor.current = end;
      setSelection(undefined);
    },
    /** Returns the draft after the keyboard has completed or corrected the last word. */
    getFinishedText: () => typing.finishText(field.current, store.get(draft)),
    /** Removes the sent text from the field, but keeps what the user has typed since. */
    removeSentText(sentText: string) {
      typing.takeOut(field.current, sentText);
      write('');
      setSelection(undefined);
      cursor.current = 0;
    },
    /**
     * Puts a text that could not be sent back into the draft, before the text that the user has
     * typed since.
     */
    restoreText: (text: string) =>
      setDraft((newerText) => [text, newerText].filter(Boolean).join('\n')),
    focusSoon() {
      // Browsers open the keyboard only if the field gets focus during the press itself.
      if (isWeb) field.current?.focus();
      setTimeout(() => focusWithKeyboard(field.current), FOCUS_DELAY_MS);
    },
  };
}

export type ComposerText = ReturnType<typeof useComposerText>;
