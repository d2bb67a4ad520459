// Import the file itself: the package's main entry point would also load every kind of navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { ModalQueue } from './ModalQueue';

const rootQueue = new ModalQueue();
/** The queue of the modals that are direct children of the same screen or modal. */
const QueueContext = createContext(rootQueue);

/**
 * Opening animations of the modal's content. The native modal itself is not animated, because iOS
 * never removes a modal that closes during its own opening animation.
 */
const OPENING_ANIMATIONS = { fade: FadeIn, slide: SlideInDown, none: undefined };

interface FocusableScreen {
  isFocused: () => boolean;
  addListener: (type: 'focus' | 'blur', listener: () => void) => () => void;
}

/**
 * Opens a modal when its screen has focus. Returns a function that closes the modal for good. While
 * another screen covers this one, iOS does not show the modal, and waiting for it would block the
 * queue. So the modal leaves the queue if its screen is covered before the modal has appeared, and
 * joins again later. A modal that has appeared stays open.
 */
function openWhenFocused(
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

/**
 * React Native's modal, but it opens only after other modals with the same parent have closed. A
 * modal within another modal opens immediately.
 */
export function PlatformModal({
  visible = true,
  animationType = 'none',
  onShow,
  onDismiss,
  children,
  ...modal
}: ModalProps) {
  const queue = useContext(QueueContext);
  const screen = useContext(NavigationContext);
  const [childQueue] = useState(() => new ModalQueue());
  /** Whether the queue has opened the native modal. */
  const [isShown, setIsShown] = useState(false);
  /** Whether the native modal has appeared since the queue last opened it. */
  const [hasAppeared, setHasAppeared] = useState(false);
  /**
   * Whether the modal's content has been removed. This closes the modals within it before the modal
   * itself closes.
   */
  const [isContentRemoved, setIsContentRemoved] = useState(false);
  /**
   * Shows or hides the native modal. The queue also uses this function to identify the modal, so it
   * must not change between renders.
   */
  const [showOrHide] = useState(() => (shouldShow: boolean) => {
    setIsShown(shouldShow);
    if (shouldShow) setHasAppeared(false);
    // iOS closes only the topmost modal, so close nested modals first, by removing the content.
    setIsContentRemoved(!shouldShow && !childQueue.isEmpty());
  });
  const isAnimated = animationType !== 'none';
  const isNested = queue !== rootQueue;
  useLayoutEffect(() => {
    if (!visible) return undefined;
    const openModal = () => queue.add(showOrHide, isAnimated);
    // A nested modal is visible even if its page is covered, because the modal that contains it is
    // in front of the covering page.
    if (!screen || isNested) return openModal();
    return openWhenFocused(screen, openModal, () => queue.isOpen(showOrHide));
  }, [visible, screen, queue, isNested, showOrHide, isAnimated]);

  // Whether the native modal was shown. If not, ignore `onDismiss`, which iOS also sends for a
  // modal that it has refused to show.
  const wasShown = useRef(false);
  // The outer modal of a nested modal may close at the same time, so close the nested modal without
  // an animation.
  const isClosingAnimated = hasAppeared && !isNested;
  return (
    <Modal
      {...modal}
      animationType={isClosingAnimated ? animationType : 'none'}
      visible={isShown}
      onShow={(event) => {
        wasShown.current = true;
        setHasAppeared(true);
        queue.handleShown(showOrHide);
        onShow?.(event);
      }}
      onDismiss={() => {
        queue.handleDismissed(showOrHide);
        if (wasShown.current) onDismiss?.();
        wasShown.current = false;
      }}
    >
      {isContentRemoved ? null : (
        <Animated.View entering={OPENING_ANIMATIONS[animationType]} style={{ flex: 1 }}>
          <QueueContext.Provider value={childQueue}>{children}</QueueContext.Provider>
        </Animated.View>
      )}
    </Modal>
  );
}
