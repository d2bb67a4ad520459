interface FocusableScreen {
  isFocused: () => boolean;
  addListener: (type: 'focus' | 'blur', listener: () => void) => () => void;
}

/**
 * Opens a modal as soon as its screen has focus. Returns a function that closes the modal for good.
 *
 * iOS does not show a modal while another screen covers the modal's screen, and the modal would
 * block the queue. So if the screen loses the focus before the modal has appeared, removes the
 * modal from the queue until the screen has focus again. A modal that has appeared stays open.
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
