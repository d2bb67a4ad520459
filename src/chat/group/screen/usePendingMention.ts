import { useIsFocused } from 'expo-router';
import { useAtom } from 'jotai';
import { useEffect, type RefObject } from 'react';
import { pendingGroupMentionTextAtom, store } from '@/core/state';
import type { ChatBarHandle } from '../../composer/types';

/** Writes who is mentioned at the cursor. Of several open groups, the one in front takes it. */
export function usePendingMention(composer: RefObject<ChatBarHandle | null>): void {
  const [text, setText] = useAtom(pendingGroupMentionTextAtom);
  const isFocused = useIsFocused();
  useEffect(() => {
    if (!text || !isFocused || !composer.current) return;
    composer.current.insertText(text);
    setText(null);
  }, [text, isFocused, composer, setText]);

  useEffect(() => () => store.set(pendingGroupMentionTextAtom, null), []);
}
