import { useNavigation } from 'expo-router';
import { useEffect, type RefObject } from 'react';
import { pendingGroupMentionTextAtom, store, useAtom } from '@/core/state';
import type { ChatBarHandle } from '../../composer/types';

/** Writes who is mentioned at the cursor. Of several open groups, the one in front takes it. */
export function usePendingMention(composer: RefObject<ChatBarHandle | null>): void {
  const [text, setText] = useAtom(pendingGroupMentionTextAtom);
  const navigation = useNavigation();
  useEffect(() => {
    if (!text || !navigation.isFocused() || !composer.current) return;
    composer.current.insertText(text);
    setText(null);
  }, [text, navigation, composer, setText]);

  useEffect(() => () => store.set(pendingGroupMentionTextAtom, null), []);
}
