import { Modal, type ModalProps } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { ModalQueueContext, useOpenModalAfterOthersClose } from './useOpenModalAfterOthersClose';

/**
 * Opening animations of the modal's content. The native modal itself is not animated, because iOS
 * never removes a modal that closes during its own opening animation.
 */
const OPENING_ANIMATIONS = { fade: FadeIn, slide: SlideInDown, none: undefined };

/**
 * Like React Native's modal, but waits until other modals are closed, because iPhones show only one
 * modal at a time. A modal inside another modal opens immediately.
 */
export function PlatformModal({
  visible = true,
  animationType = 'none',
  onShow,
  onDismiss,
  children,
  ...modal
}: ModalProps) {
  const { isVisible, hasAppeared, hasContent, isNested, childQueue, handleShown, handleDismissed } =
    useOpenModalAfterOthersClose(visible, animationType !== 'none');
  // Close nested modals without an animation, because the modal around them may close at the same
  // time.
  const isClosingAnimated = hasAppeared && !isNested;

  return (
    <Modal
      {...modal}
      animationType={isClosingAnimated ? animationType : 'none'}
      visible={isVisible}
      onShow={(event) => {
        handleShown();
        onShow?.(event);
      }}
      onDismiss={() => {
        const hadAppeared = handleDismissed();
        if (hadAppeared) onDismiss?.();
      }}
    >
      {hasContent ? (
        <Animated.View entering={OPENING_ANIMATIONS[animationType]} style={{ flex: 1 }}>
          <ModalQueueContext.Provider value={childQueue}>{children}</ModalQueueContext.Provider>
        </Animated.View>
      ) : null}
    </Modal>
  );
}
