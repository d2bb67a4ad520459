import type { PrimitiveAtom } from 'jotai';
import { useEffect, type RefObject } from 'react';
import type { TextInput } from 'react-native';
import { atomStore } from '@/core/state';
import { imeCompositionHandler } from '@/platform/text-composition';
import { connectFieldToDraft } from '../../session/draft';
import { deleteWholeMention } from '../mentions/roleMentions';
import { useDraftCursor } from './useDraftCursor';

/**
 * Whether the user has typed an "@" at the end of the draft. Ignores changes that make the draft
 * shorter, because a deletion can leave an older "@" at the end.
 */
const isMentionTyped = (oldDraft: string, newDraft: string): boolean =>
  newDraft.endsWith('@') && !oldDraft.endsWith('@') && newDraft.length >= oldDraft.length;

interface ComposerTextOptions {
  /** Holds the text that the user is writing. */
  draftAtom: PrimitiveAtom<string>;
  fieldRef: RefObject<TextInput | null>;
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
  fieldRef,
  mentions = [],
  onMentionTrigger,
  onKeystroke,
}: ComposerTextOptions) {
  const cursor = useDraftCursor(draftAtom);
  useEffect(() => {
    const disconnect = connectFieldToDraft(fieldRef, draftAtom);
    return disconnect;
  }, [fieldRef, draftAtom]);

  const getDraft = () => atomStore.get(draftAtom);
  const setDraft = (text: string) => atomStore.set(draftAtom, text);

  return {
    selection: cursor.selection,
    handleCursorMove: cursor.handleMove,
    /** Call this when the text of the native field has changed. */
    handleChange(newText: string) {
      const draft = getDraft();
      // Phones also report changes that the app itself has made to the field. Ignore these changes.
      if (newText === draft) return;
      const withoutMention = deleteWholeMention(draft, newText, mentions);
      setDraft(withoutMention?.text ?? newText);
      if (withoutMention) cursor.moveTo(withoutMention.cursor);
      else if (isMentionTyped(draft, newText)) onMentionTrigger?.();
      onKeystroke();
    },
    /** Inserts a pair of parentheses, and places the cursor between them. */
    insertParentheses() {
      const draft = getDraft();
      const start = cursor.getPosition(draft);
      setDraft(`${draft.slice(0, start)}（）${draft.slice(start)}`);
      cursor.moveTo(start + 1);
    },
    /** Inserts a mention, such as "@Anna ", in place of the "@" that the user has typed. */
    insertMention(mention: string) {
      const draft = getDraft();
      const position = cursor.getPosition(draft);
      // Browsers can report the cursor late, so it may still be before an "@" at the end.
      const end = draft.slice(position) === '@' ? draft.length : position;
      const start = draft[end - 1] === '@' ? end - 1 : end;
      setDraft(draft.slice(0, start) + mention + draft.slice(end));
      cursor.moveTo(start + mention.length);
    },
    /** Returns the draft. On iPhones, first finishes and autocorrects the last word. */
    getFinishedText: () => imeCompositionHandler.finishText(fieldRef.current, getDraft()),
    /**
     * Clears the draft after its text was sent. Text that the user has typed in the meantime stays
     * in the native field, which then reports it through `handleChange` as the new draft.
     */
    removeSentText(sentText: string) {
      imeCompositionHandler.removePrefix(fieldRef.current, sentText);
      setDraft('');
      cursor.moveToEnd();
    },
  };
}

export type ComposerText = ReturnType<typeof useComposerText>;
