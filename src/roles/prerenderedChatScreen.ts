/** Opens a chat in a screen that was rendered in advance, which is faster. */
type PrerenderedChatScreenOpener = (params: Record<string, string>) => void;

let registeredOpener: PrerenderedChatScreenOpener | undefined;

/**
 * Registers a chat screen that was rendered in advance. The next chat opens in this screen. Returns
 * a function that unregisters the screen.
 */
export function registerPrerenderedChatScreenOpener(open: PrerenderedChatScreenOpener): () => void {
  registeredOpener = open;
  return () => {
    // Unregister only this screen, because another screen may have been registered in the meantime.
    if (registeredOpener === open) registeredOpener = undefined;
  };
}

/** Returns undefined if no screen was rendered in advance. */
export const getPrerenderedChatScreenOpener = (): PrerenderedChatScreenOpener | undefined =>
  registeredOpener;
