import { store } from '@/core/state';
import { prepareBubbles } from '@/ui/bubbles';
import { chatStyleConfigMapAtom } from './chatStyle';

/** Has the bubbles of the user's chats at hand before one of them is opened. */
export function prepareChatStyles(): void {
  const styles = Object.values(store.get(chatStyleConfigMapAtom));
  for (const theme of new Set(styles.map(({ bubbleTheme }) => bubbleTheme))) {
    if (theme) prepareBubbles(theme);
  }
}
