import { useSetAtom, type PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { store } from '@/core/state';
import { isWeb } from '@/platform/device';
import { typing } from '@/platform/typing';
import { focusWithKeyboard } from '@/ui/kit';
import { deleteWholeMention } from '../mentions/roleMentions';
import type { TextSelection } from './composerFieldProps';

/** The time until the text field has mounted, and the modal that covered it has closed. */
const FOCUS_DELAY_MS = 100;

interface ComposerTextOptions {
  draft: PrimitiveAtom<string>;
  /** The names that can be mentioned. */
  mentions?: readonly string[];
  /** Called for each keystroke. */
  onWrite: () => void;
}

/**
 * Changes the draft and the cursor. Does not subscribe to the draft, so that the composer does not
 * re-render for each keystroke.
 */
export function useComposerText({ draft, mentions = [], onWrite }: ComposerTextOptions) {
  const field = useRef<TextInput>(null);
  const setDraft = useSetAtom(draft);
  const [selection, setSelection] = useState<TextSelection>();
  const cursor = useRef(0);
  /** The draft after its last change. */
  const lastText = useRef('');

  const write = (text: string) => {
    lastText.current = text;
    setDraft(text);
  };

  // A text that moderation refuses returns to the start of the draft, even while the user is
  // typing. Phones ignore that change of `value`, so insert the text into the native field as well.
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
   * Inserts a text at the cursor, and places the cursor `cursorFromEnd` characters before its end.
   */
  const insert = (inserted: string, cursorFromEnd = 0) => {
    const text = store.get(draft);
    let end = Math.min(cursor.current, text.length);
    let start = end;
    if (inserted.startsWith('@')) {
      // Browsers may not have reported yet that the cursor is after the "@" that the user has
      // typed.
      if (text.slice(end) === '@') end = text.length;
      // The mention replaces that "@".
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
      // Phones also report the changes that the app itself has made.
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
    /** Removes a sent text from the field, but not the letters that the user has typed since. */
    removeSentText(sentText: string) {
      typing.takeOut(field.current, sentText);
      write('');
      setSelection(undefined);
      cursor.current = 0;
    },
    /** Puts a text that was not sent before the text that the user has typed since. */
    restoreText: (text: string) =>
      setDraft((newerText) => [text, newerText].filter(Boolean).join('\n')),
    focusSoon() {
      // Browsers open the keyboard only while they handle a press.
      if (isWeb) field.current?.focus();
      setTimeout(() => focusWithKeyboard(field.current), FOCUS_DELAY_MS);
    },
  };
}

export type ComposerText = ReturnType<typeof useComposerText>;
