import { useNavigation, usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { atomStore, selectedTopicAtom, useAtomValue } from '@/core/state';
import type { TextMessageOptions } from '../../session/types';

/** Calls `sendTopic` when the user has chosen a topic on the topic page and is back in the chat. */
export function useSendTopicWhenChosen(
  sendTopic: (text: string, topic: TextMessageOptions['topic']) => void,
): void {
  const topic = useAtomValue(selectedTopicAtom);
  const navigation = useNavigation();
  // Send the topic only while a 1:1 chat is open, because groups do not support topics. The path of
  // a group chat is not "/chat".
  const isChatOpen = usePathname() === '/chat';
  const send = useEffectEvent(sendTopic);
  useEffect(() => {
    const text = typeof topic?.content === 'string' ? topic.content.trim() : '';
    if (!topic || !text || !isChatOpen) return undefined;
    // Use a timeout, because adding a message immediately would delay the transition from the topic
    // page to the chat.
    const timer = setTimeout(() => {
      // All chats in the navigation stack run this effect, but only the visible chat may send the
      // topic.
      if (!navigation.isFocused()) return;
      atomStore.set(selectedTopicAtom, null);
      send(text, topic);
    });
    return () => clearTimeout(timer);
  }, [topic, isChatOpen, navigation]);
}
