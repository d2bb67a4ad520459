import { store } from '@/core/state';
import { preloadBubbles } from '@/ui/bubbles';
import { chatStyleConfigMapAtom } from './chatStyle';

/** Preloads the bubble themes of the user's chats, before a chat is opened. */
export function preloadBubbleThemes(): void {
  const styles = Object.values(store.get(chatStyleConfigMapAtom));
  for (const theme of new Set(styles.map(({ bubbleTheme }) => bubbleTheme))) {
    if (theme) preloadBubbles(theme);
  }
}
