import {
  createContext,
  useContext,
  useEffectEvent,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';
import { Modal, type ModalProps } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { useIsScreenFocused } from '../navigation/useIsScreenFocused';
import { ModalQueue, type NativeModal } from './ModalQueue';
import { getNextModalState, INITIAL_MODAL_STATE } from './nativeModalState';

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
 *
 * If the component unmounts, iOS fires no `onDismiss`, so the queue continues after a timeout.
 */
export function PlatformModal({
  visible = true,
  animationType = 'none',
  onShow,
  onDismiss,
  children,
  ...modal
}: ModalProps) {
  const queue = useContext(ModalQueueContext);
  const isNested = queue !== rootQueue;
  const [queueInside] = useState(() => new ModalQueue());
  const [{ phase, hasContent }, dispatch] = useReducer(getNextModalState, INITIAL_MODAL_STATE);
  const [nativeModal] = useState<NativeModal>(() => ({
    show: () => dispatch({ type: 'show' }),
    hide: () => dispatch({ type: 'hide', hasOpenModalsInside: !queueInside.isEmpty() }),
  }));

  // While another screen covers this screen, a modal cannot open, and would block later modals in
  // the queue. Nested modals can open, because the outer modal is in front of all screens.
  const isScreenFocused = useIsScreenFocused();
  const canBeShown = isScreenFocused || isNested || phase === 'open';
  const shouldBeInQueue = visible && canBeShown;
  const isAnimated = useEffectEvent(() => animationType !== 'none');
  useLayoutEffect(() => {
    if (!shouldBeInQueue) return undefined;
    const removeFromQueue = queue.add(nativeModal, isAnimated());
    return removeFromQueue;
  }, [shouldBeInQueue, queue, nativeModal]);

  /**
   * Whether the modal has appeared, so that its closing must be reported. Do not use `phase`
   * instead: if the modal quickly opens again, `phase` changes before iOS reports the closing.
   */
  const shouldReportDismissal = useRef(false);
  const handleShown: ModalProps['onShow'] = (event) => {
    shouldReportDismissal.current = true;
    dispatch({ type: 'appeared' });
    queue.handleShown(nativeModal);
    onShow?.(event);
  };
  const handleDismissed = () => {
    dispatch({ type: 'disappeared' });
    queue.handleDismissed(nativeModal);
    // The native modal also fires `onDismiss` if it has never appeared.
    if (!shouldReportDismissal.current) return;
    shouldReportDismissal.current = false;
    onDismiss?.();
  };

  const hasAppeared = phase === 'open' || phase === 'closing';
  // Close nested modals without an animation, because the modal around them may close at the same
  // time.
  const isClosingAnimated = hasAppeared && !isNested;
  return (
    <Modal
      {...modal}
      animationType={isClosingAnimated ? animationType : 'none'}
      visible={phase === 'opening' || phase === 'open'}
      onShow={handleShown}
      onDismiss={handleDismissed}
    >
      {hasContent ? (
        <Animated.View entering={OPENING_ANIMATIONS[animationType]} style={{ flex: 1 }}>
          <ModalQueueContext.Provider value={queueInside}>{children}</ModalQueueContext.Provider>
        </Animated.View>
      ) : null}
    </Modal>
  );
}
