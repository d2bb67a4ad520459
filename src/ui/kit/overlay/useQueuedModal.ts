// Import the file itself: the package's main entry point would also load every kind of navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import { ModalQueue, type NativeModal } from './ModalQueue';

const rootQueue = new ModalQueue();
/** The queue of the modals that are direct children of the same screen or modal. */
export const ModalQueueContext = createContext(rootQueue);

interface FocusableScreen {
  isFocused: () => boolean;
  addListener: (type: 'focus' | 'blur', listener: () => void) => () => void;
}

/**
 * Opens a modal as soon as its screen has focus. Returns a function that closes the modal for good.
 * iOS does not show a modal whose screen is covered by another screen, so such a modal would block
 * the queue. If the screen is covered before the modal has appeared, the modal therefore leaves the
 * queue until the screen has focus again. A modal that has appeared stays open.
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
 * The phases of a modal. The queue calls `show` and `hide`, and the system reports `onShow`:
 *
 *     hidden -- show --> opening -- onShow --> open -- hide --> closed
 *                        opening -- hide --> hidden
 *     closed -- show --> opening
 */
type ModalPhase =
  /**
   * Not on the screen, because the modal has not opened yet, or the system has refused to show it.
   */
  | 'hidden'
  /** The queue shows the modal, but the system has not reported yet that it has appeared. */
  | 'opening'
  | 'open'
  /** The queue has hidden the modal after it had appeared. It may still be fading out. */
  | 'closed';

interface ModalState {
  phase: ModalPhase;
  /**
   * Whether the modal renders its content. iOS closes only the topmost modal, so a modal that
   * closes removes its content first if there are modals in it.
   */
  hasContent: boolean;
}

/**
 * Opens a modal through the queue of its parent while `shouldOpen` is true. Returns the state for
 * the native modal, and functions that must receive its events.
 */
export function useQueuedModal(shouldOpen: boolean, isAnimated: boolean) {
  const queue = useContext(ModalQueueContext);
  const isNested = queue !== rootQueue;
  const screen = useContext(NavigationContext);
  /** The queue of the modals within this modal. */
  const [childQueue] = useState(() => new ModalQueue());
  const [{ phase, hasContent }, setState] = useState<ModalState>({
    phase: 'hidden',
    hasContent: true,
  });
  /**
   * Whether the modal has appeared since the last `onDismiss`. Not derived from `phase`, because
   * the modal may be opening again when the event arrives late.
   */
  const hasAppeared = useRef(false);

  const [nativeModal] = useState((): NativeModal => ({
    show: () => setState({ phase: 'opening', hasContent: true }),
    hide() {
      const hasNestedModals = !childQueue.isEmpty();
      setState((current) => ({
        phase: current.phase === 'open' ? 'closed' : 'hidden',
        hasContent: !hasNestedModals,
      }));
    },
  }));

  useLayoutEffect(() => {
    if (!shouldOpen) return undefined;
    const openModal = () => queue.add(nativeModal, isAnimated);
    // A nested modal is visible even if its page is covered, because the modal that contains it is
    // in front of the covering page.
    if (!screen || isNested) return openModal();
    return openWhenFocused(screen, openModal, () => queue.isOpen(nativeModal));
  }, [shouldOpen, screen, queue, isNested, nativeModal, isAnimated]);

  return {
    phase,
    hasContent,
    isNested,
    childQueue,
    /** Must be called when the system reports that the modal has appeared. */
    handleShown() {
      hasAppeared.current = true;
      // The queue may have hidden the modal before this event arrived. In that case, keep the
      // phase.
      setState((current) =>
        current.phase === 'opening' ? { ...current, phase: 'open' } : current,
      );
      queue.handleShown(nativeModal);
    },
    /**
     * Must be called when the system reports that the modal has closed. Returns whether the modal
     * had appeared before: iOS also reports this for a modal that it has refused to show.
     */
    handleDismissed(): boolean {
      queue.handleDismissed(nativeModal);
      const hadAppeared = hasAppeared.current;
      hasAppeared.current = false;
      return hadAppeared;
    },
  };
}
