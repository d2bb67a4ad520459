// Import `NavigationContext` from its own file, because the package's main entry point would also
// load every kind of navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import {
  createContext,
  useContext,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Modal, type ModalProps } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { ModalQueue, type NativeModal } from './ModalQueue';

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
function openModalWhenScreenIsFocused(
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
 * The state of the native modal. The queue opens and closes the modal, and iOS reports when the
 * modal is `open` and when it is `closed` again. A modal that iOS does not show goes directly from
 * `opening` to `closed`.
 */
type ModalState = 'closed' | 'opening' | 'open' | 'closing';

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
  const queue = useContext(ModalQueueContext);
  const isNested = queue !== rootQueue;
  const screen = useContext(NavigationContext);
  const [childQueue] = useState(() => new ModalQueue());
  const [state, setState] = useState<ModalState>('closed');
  const [hasContent, setHasContent] = useState(true);
  const [nativeModal] = useState((): NativeModal => ({
    show() {
      setState('opening');
      setHasContent(true);
    },
    hide() {
      setState((current) => (current === 'open' ? 'closing' : 'closed'));
      // iOS closes only the topmost modal. So if other modals are open inside this modal, remove
      // them first, together with the rest of the content.
      setHasContent(childQueue.isEmpty());
    },
  }));

  const addToQueue = useEffectEvent(() => queue.add(nativeModal, animationType !== 'none'));
  useLayoutEffect(() => {
    if (!visible) return undefined;
    // A modal inside another modal need not wait for the focus, because the outer modal is in front
    // of all screens.
    if (!screen || isNested) return addToQueue();
    return openModalWhenScreenIsFocused(
      screen,
      () => addToQueue(),
      () => queue.isOpen(nativeModal),
    );
  }, [visible, screen, queue, isNested, nativeModal]);

  /**
   * Whether the modal has appeared, so that its closing must be reported. Do not use `state`
   * instead: if the modal quickly opens again, `state` changes before iOS reports the closing.
   */
  const shouldReportDismissal = useRef(false);
  const handleShown = () => {
    shouldReportDismissal.current = true;
    // The queue may already have hidden the modal again when iOS reports that the modal has
    // appeared. Keep the state in that case.
    setState((current) => (current === 'opening' ? 'open' : current));
    queue.handleShown(nativeModal);
  };
  const handleDismissed = () => {
    setState((current) => (current === 'closing' ? 'closed' : current));
    queue.handleDismissed(nativeModal);
    // The native modal also fires `onDismiss` if it has never appeared.
    if (!shouldReportDismissal.current) return;
    shouldReportDismissal.current = false;
    onDismiss?.();
  };

  const hasAppeared = state === 'open' || state === 'closing';
  // Close nested modals without an animation, because the modal around them may close at the same
  // time.
  const isClosingAnimated = hasAppeared && !isNested;
  return (
    <Modal
      {...modal}
      animationType={isClosingAnimated ? animationType : 'none'}
      visible={state === 'opening' || state === 'open'}
      onShow={(event) => {
        handleShown();
        onShow?.(event);
      }}
      onDismiss={handleDismissed}
    >
      {hasContent ? (
        <Animated.View entering={OPENING_ANIMATIONS[animationType]} style={{ flex: 1 }}>
          <ModalQueueContext.Provider value={childQueue}>{children}</ModalQueueContext.Provider>
        </Animated.View>
      ) : null}
    </Modal>
  );
}
