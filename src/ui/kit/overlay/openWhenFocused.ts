interface FocusableScreen {
  isFocused: () => boolean;
  addListener: (type: 'focus' | 'blur', listener: () => void) => () => void;
}

/**
 * Opens a modal as soon as its screen has focus. Returns a function that closes the modal for good.
 *
 * If another screen covers this screen, iOS does not show the modal, and all later modals would
 * wait for it. So the modal leaves the queue until the screen has focus again. A modal that has
 * already appeared stays open.
 */
export function openWhenFocused(
  screen: FocusableScreen,
  openModal: () => () => void,
  hasAppeared: () => boolean,
): () => void {
  let closeModal = screen.isFocused() ? openModal() : undefined;
  const unsubscribeFocus = screen.addListener('focus', () => {
    closeModal ??= openModal();
  });
  const unsubscribeBlur = screen.addListener('blur', () => {
    if (hasAppeared()) return;
    closeModal?.();
    closeModal = undefined;
  });
  return () => {
    unsubscribeFocus();
    unsubscribeBlur();
    closeModal?.();
  };
}
