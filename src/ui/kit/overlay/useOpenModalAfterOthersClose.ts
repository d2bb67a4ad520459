// Import `NavigationContext` from its own file, because the package's main entry point would also
// load every kind of navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import { ModalQueue, type NativeModal } from './ModalQueue';
import { openModalWhenScreenIsFocused } from './openModalWhenScreenIsFocused';

const rootQueue = new ModalQueue();
/**
 * The queue that opens modals one at a time. Each modal has its own queue for the modals inside it.
 */
export const ModalQueueContext = createContext(rootQueue);

interface NativeModalState {
  /** Whether the native modal should be on the screen. Only the queue changes this. */
  isVisible: boolean;
  /**
   * Whether the modal has appeared since it was last opened. Stays true while the modal closes,
   * because only a modal that has appeared closes with an animation.
   */
  hasAppeared: boolean;
  /**
   * Whether the modal renders its content. If other modals are open inside this modal, the content
   * is removed before the modal closes, because iOS closes only the topmost modal.
   */
  hasContent: boolean;
}

/**
 * Opens a modal while `shouldOpen` is true, but first waits until other modals have closed.
 * Otherwise, iOS would not show the modal. Returns the state of the native modal, and the handlers
 * for its events.
 */
export function useOpenModalAfterOthersClose(shouldOpen: boolean, isAnimated: boolean) {
  const queue = useContext(ModalQueueContext);
  const isNested = queue !== rootQueue;
  const screen = useContext(NavigationContext);
  /** Modals inside this modal have their own queue, so that only one of them is open at a time. */
  const [childQueue] = useState(() => new ModalQueue());
  const [state, setState] = useState<NativeModalState>({
    isVisible: false,
    hasAppeared: false,
    hasContent: true,
  });

  const [nativeModal] = useState((): NativeModal => ({
    show: () => setState({ isVisible: true, hasAppeared: false, hasContent: true }),
    hide() {
      const hasContent = childQueue.isEmpty();
      setState(({ hasAppeared }) => ({ isVisible: false, hasAppeared, hasContent }));
    },
  }));

  useLayoutEffect(() => {
    if (!shouldOpen) return undefined;
    const openModal = () => queue.add(nativeModal, isAnimated);
    // Open the modal when its screen has the focus. A modal inside another modal need not wait,
    // because the outer modal is in front of all screens.
    if (!screen || isNested) return openModal();
    return openModalWhenScreenIsFocused(screen, openModal, () => queue.isOpen(nativeModal));
  }, [shouldOpen, screen, queue, isNested, nativeModal, isAnimated]);

  /**
   * Whether the modal has appeared, so that its closing must be reported. Do not use `hasAppeared`
   * instead: if the modal quickly opens again, `hasAppeared` becomes false before the system
   * reports the closing.
   */
  const shouldReportDismissal = useRef(false);

  return {
    ...state,
    isNested,
    childQueue,
    /** Call this when the system reports that the modal has appeared. */
    handleShown() {
      shouldReportDismissal.current = true;
      // The system can report that the modal has appeared when the queue has already hidden the
      // modal again. Ignore such a late report.
      setState((current) => (current.isVisible ? { ...current, hasAppeared: true } : current));
      queue.handleShown(nativeModal);
    },
    /**
     * Call this when the system reports that the modal has closed. Returns whether the modal was
     * visible before. iOS also sends this report for modals that it has never shown.
     */
    handleDismissed(): boolean {
      queue.handleDismissed(nativeModal);
      const hadAppeared = shouldReportDismissal.current;
      shouldReportDismissal.current = false;
      return hadAppeared;
    },
  };
}
