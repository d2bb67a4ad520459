import type { PrimitiveAtom } from 'jotai';
import { useEffect, useRef, useState, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { atomStore } from '@/core/state';
import { imeCompositionHandler } from '@/platform/text-composition';
import { deleteWholeMention } from '../mentions/roleMentions';
import type { TextSelection } from './composerFieldProps';
import { useDraftSetter } from './useDraftSetter';

/**
 * Returns the range of the draft that an inserted text replaces. The range is empty, unless a
 * mention replaces the "@" that the user has typed.
 */
function getInsertRange(draft: string, cursor: number, inserted: string): TextSelection {
  const end = Math.min(cursor, draft.length);
  if (!inserted.startsWith('@')) return { start: end, end };
  // In browsers, the cursor position can be outdated, so `end` may still be before the "@" that the
  // user has just typed at the end of the draft.
  const mentionEnd = draft.slice(end) === '@' ? draft.length : end;
  // A mention already contains an "@", so replace the "@" that the user has typed.
  const hasTypedAt = draft[mentionEnd - 1] === '@';
  return { start: hasTypedAt ? mentionEnd - 1 : mentionEnd, end: mentionEnd };
}

/**
 * Whether the user has typed an "@" at the end of the draft. Ignores changes that make the draft
 * shorter, because a deletion can leave an older "@" at the end.
 */
const isMentionTyped = (oldDraft: string, newDraft: string): boolean =>
  newDraft.endsWith('@') && !oldDraft.endsWith('@') && newDraft.length >= oldDraft.length;

interface ComposerTextOptions {
  /** Holds the text that the user is writing. */
  draftAtom: PrimitiveAtom<string>;
  field: RefObject<TextInput | null>;
  /** The names that the user can mention with "@". */
  mentions?: readonly string[];
  onMentionTrigger?: () => void;
  onKeystroke: () => void;
}

/**
 * Returns functions that change the draft and the cursor. Does not subscribe to the draft, so that
 * the composer does not re-render for each keystroke.
 */
export function useComposerText({
  draftAtom,
  field,
  mentions = [],
  onMentionTrigger,
  onKeystroke,
}: ComposerTextOptions) {
  const setDraft = useDraftSetter(draftAtom, field);
  /**
   * The position of the cursor. Infinity means the end of the draft. Stored in a ref, so that the
   * composer does not re-render for each movement.
   */
  const cursor = useRef(Infinity);
  /**
   * Moves the cursor of the native field after the app has changed the text. Undefined while the
   * user controls the cursor.
   */
  const [selection, setSelection] = useState<TextSelection>();

  const placeCursor = (position: number) => {
    cursor.current = position;
    setSelection({ start: position, end: position });
  };
  const resetCursor = () => {
    cursor.current = Infinity;
    setSelection(undefined);
  };
  useEffect(() => {
    // React runs this cleanup when the composer shows the draft of another chat.
    return () => resetCursor();
  }, [draftAtom]);

  return {
    selection,
    /** Call this when the cursor of the native field has moved. */
    moveCursor({ end }: TextSelection) {
      cursor.current = end;
      setSelection(undefined);
    },
    /** Call this when the text of the native field has changed. */
    change(newText: string) {
      const draft = atomStore.get(draftAtom);
      // Phones also report changes that the app itself has made to the field. Ignore these changes.
      if (newText === draft) return;
      const withoutMention = deleteWholeMention(draft, newText, mentions);
      setDraft(withoutMention?.text ?? newText);
      if (withoutMention) placeCursor(withoutMention.cursor);
      else if (isMentionTyped(draft, newText)) onMentionTrigger?.();
      onKeystroke();
    },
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
    /** Returns the draft. On iPhones, first finishes and autocorrects the last word. */
    getFinishedText: () =>
      imeCompositionHandler.finishText(field.current, atomStore.get(draftAtom)),
    /**
     * Clears the draft after its text was sent. Text that the user has typed in the meantime stays
     * in the native field, which then reports it through `change` as the new draft.
     */
    removeSentText(sentText: string) {
      imeCompositionHandler.removePrefix(field.current, sentText);
      setDraft('');
      resetCursor();
    },
  };
}

export type ComposerText = ReturnType<typeof useComposerText>;
