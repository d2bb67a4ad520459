interface FocusableScreen {
  isFocused: () => boolean;
  addListener: (type: 'focus' | 'blur', listener: () => void) => () => void;
}

/**
 * Opens a modal as soon as its screen has focus. Returns a function that closes the modal for good.
 *
 * While another screen covers this screen, iOS cannot show the modal, and all later modals would
 * wait for it. So if the modal has not appeared yet, it is closed until the screen has focus again.
 */
export function openModalWhenScreenIsFocused(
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
