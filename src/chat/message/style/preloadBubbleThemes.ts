import { atomStore } from '@/core/state';
import { preloadBubbleImagesInBrowsers } from '@/ui/bubbles';
import { chatStyleConfigMapAtom } from './chatStyle';

/**
 * Preloads the images of the bubble themes that the user's chats use, so that a chat shows them
 * immediately.
 */
export function preloadBubbleThemes(): void {
  const styles = Object.values(atomStore.get(chatStyleConfigMapAtom));
  for (const theme of new Set(styles.map(({ bubbleTheme }) => bubbleTheme))) {
    if (theme) preloadBubbleImagesInBrowsers(theme);
  }
}
