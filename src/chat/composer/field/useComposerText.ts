import { useSetAtom, type PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { store } from '@/core/state';
import { isWeb } from '@/platform/device';
import { typing } from '@/platform/typing';
import { openKeyboard } from '@/ui/kit';
import { deleteWholeMention } from '../mentions/roleMentions';
import type { Selection } from './composerFieldProps';

/** The field has to be there, and what covered it gone. */
const FOCUS_DELAY_MS = 100;

interface ComposerTextInput {
  draft: PrimitiveAtom<string>;
  mentions?: readonly string[];
  /** The user has typed something. */
  onWrite: () => void;
}

/** Changes the text that the user writes, and its cursor, without following either. */
export function useComposerText({ draft, mentions = [], onWrite }: ComposerTextInput) {
  const field = useRef<TextInput>(null);
  const setText = useSetAtom(draft);
  const [selection, setSelection] = useState<Selection>();
  const cursor = useRef(0);
  /** The text as the composer itself has left it. */
  const known = useRef('');

  const write = (text: string) => {
    known.current = text;
    setText(text);
  };

  // Refused words come back while the user writes on.
  useEffect(() => {
    known.current = store.get(draft);
    return store.sub(draft, () => {
      const [before, text] = [known.current, store.get(draft)];
      known.current = text;
      if (text === before || !text.endsWith(before)) return;
      const words = text.slice(0, text.length - before.length).replace(/\n$/, '');
      typing.putBack(field.current, words);
    });
  }, [draft]);

  const placeCursor = (position: number) => {
    cursor.current = position;
    setSelection({ start: position, end: position });
  };

  /** Writes at the cursor, which then stands so many characters before the end of it. */
  const insert = (inserted: string, cursorFromEnd = 0) => {
    const written = store.get(draft);
    let end = Math.min(cursor.current, written.length);
    const isMention = inserted.startsWith('@');
    // An "@" at the end may have opened the list of members before the browser told of the cursor.
    if (isMention && written.slice(end) === '@') end = written.length;
    // It is part of what was chosen there.
    const start = isMention && written[end - 1] === '@' ? end - 1 : end;
    write(written.slice(0, start) + inserted + written.slice(end));
    placeCursor(start + inserted.length - cursorFromEnd);
  };

  return {
    field,
    selection,
    insert,
    change(next: string) {
      // Phones tell of what the app itself has taken out.
      if (next === store.get(draft)) return;
      const left = deleteWholeMention(store.get(draft), next, mentions);
      write(left?.text ?? next);
      if (left) placeCursor(left.cursor);
      onWrite();
    },
    moveCursor({ end }: Selection) {
      cursor.current = end;
      setSelection(undefined);
    },
    /** The text as the keyboard means it. */
    finish: () => typing.finishText(field.current, store.get(draft)),
    /** What was sent goes. What the user has written since stays. */
    takeOut(sent: string) {
      typing.takeOut(field.current, sent);
      write('');
      setSelection(undefined);
      cursor.current = 0;
    },
    /** Words that were not sent after all come back before what was written since. */
    restore: (words: string) => setText((written) => [words, written].filter(Boolean).join('\n')),
    focusSoon() {
      // Browsers open the keyboard only within a press.
      if (isWeb) field.current?.focus();
      setTimeout(() => openKeyboard(field.current), FOCUS_DELAY_MS);
    },
  };
}
