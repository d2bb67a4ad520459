import { createContext, useContext, useEffectEvent, useLayoutEffect, useState } from 'react';
import { Modal } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { useIsScreenFocused } from '../navigation/useIsScreenFocused';
import { ModalQueue, type NativeModal } from './ModalQueue';
import type { PlatformModalProps } from './platformModalProps';

const rootQueue = new ModalQueue();
/**
 * The queue that opens modals one at a time. Each modal has its own queue for the modals inside it.
 */
const ModalQueueContext = createContext(rootQueue);

/**
 * Opening animations of the modal's content. The native modal itself is not animated, because iOS
 * never removes a modal that closes during its own opening animation.
 */
const OPENING_ANIMATIONS = { fade: FadeIn, slide: SlideInDown, none: undefined };

/**
 * Like React Native's modal, but waits until other modals have closed, because iPhones show only
 * one modal at a time. A modal inside another modal does not wait for the outer modal.
 */
export function PlatformModal({
  visible = true,
  animationType = 'none',
  children,
  ...modal
}: PlatformModalProps) {
  const queue = useContext(ModalQueueContext);
  const isNested = queue !== rootQueue;
  const [queueInside] = useState(() => new ModalQueue());

  /** The state that the queue controls. `hasAppeared` is true once iOS has shown the modal. */
  const [{ isShown, hasAppeared, hasContent }, setState] = useState({
    isShown: false,
    hasAppeared: false,
    hasContent: true,
  });
  const [nativeModal] = useState<NativeModal>(() => ({
    show: () => setState({ isShown: true, hasAppeared: false, hasContent: true }),
    hide() {
      // iOS closes only the topmost modal. If other modals are open inside this modal, remove its
      // content, which also removes these modals.
      const keepsContent = queueInside.isEmpty();
      setState((current) => ({ ...current, isShown: false, hasContent: keepsContent }));
    },
  }));
  const handleShown = () => {
    // Ignore a late event if the queue has already hidden the modal again.
    setState((current) => ({ ...current, hasAppeared: current.isShown }));
    queue.handleShown(nativeModal);
  };

  // While another screen covers this screen, a modal cannot open, and would block later modals in
  // the queue. But a modal that is already open stays, and modals can open inside it.
  const isScreenFocused = useIsScreenFocused();
  const isOpen = isShown && hasAppeared;
  const shouldBeInQueue = visible && (isScreenFocused || isNested || isOpen);
  const isAnimated = useEffectEvent(() => animationType !== 'none');
  useLayoutEffect(() => {
    if (!shouldBeInQueue) return undefined;
    const removeFromQueue = queue.add(nativeModal, isAnimated());
    return removeFromQueue;
  }, [shouldBeInQueue, queue, nativeModal]);

  // Close nested modals without an animation, because the modal around them may close at the same
  // time.
  const isClosingAnimated = hasAppeared && !isNested;
  return (
    <Modal
      {...modal}
      animationType={isClosingAnimated ? animationType : 'none'}
      visible={isShown}
      onShow={handleShown}
      onDismiss={() => queue.handleDismissed(nativeModal)}
    >
      {hasContent ? (
        <Animated.View entering={OPENING_ANIMATIONS[animationType]} style={{ flex: 1 }}>
          <ModalQueueContext.Provider value={queueInside}>{children}</ModalQueueContext.Provider>
        </Animated.View>
      ) : null}
    </Modal>
  );
}
