// Import `NavigationContext` from its own file, because the package's main entry point would also
// load every kind of navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import { ModalQueue, type NativeModal } from './ModalQueue';
import { openWhenFocused } from './openWhenFocused';

const rootQueue = new ModalQueue();
/** The queue of the modals that are direct children of the same screen or modal. */
export const ModalQueueContext = createContext(rootQueue);

interface NativeModalState {
  /** Whether the native modal should be on the screen. Only the queue changes this. */
  isVisible: boolean;
  /**
   * Whether the system has reported that the modal is on the screen. Stays true until the modal
   * opens the next time.
   */
  hasAppeared: boolean;
  /**
   * Whether the modal renders its content. False once a modal with other modals inside begins to
   * close: iOS closes only the topmost modal, so the inner modals must disappear first.
   */
  hasContent: boolean;
}

/**
 * Opens a modal through the queue of its parent while `shouldOpen` is true. Returns the state for
 * the native modal, and functions that must receive its events.
 */
export function useOpenModalAfterOthersClose(shouldOpen: boolean, isAnimated: boolean) {
  const queue = useContext(ModalQueueContext);
  const isNested = queue !== rootQueue;
  const screen = useContext(NavigationContext);
  /** The queue of the modals within this modal. */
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
    // A nested modal is visible even if its page is covered, because the modal that contains it is
    // in front of the covering page.
    if (!screen || isNested) return openModal();
    return openWhenFocused(screen, openModal, () => queue.isOpen(nativeModal));
  }, [shouldOpen, screen, queue, isNested, nativeModal, isAnimated]);

  /**
   * Whether the modal has appeared since the last dismissal. Do not use `hasAppeared` instead: when
   * the system reports a dismissal, the queue may already be showing the modal again.
   */
  const shouldReportDismissal = useRef(false);

  return {
    ...state,
    isNested,
    childQueue,
    /** Must be called when the system reports that the modal has appeared. */
    handleShown() {
      shouldReportDismissal.current = true;
      // Ignore a late report, after the queue has already hidden the modal again.
      setState((current) => (current.isVisible ? { ...current, hasAppeared: true } : current));
      queue.handleShown(nativeModal);
    },
    /**
     * Call this when the system reports that the modal has closed. Returns false if the modal was
     * never visible, because iOS also reports modals that it has refused to show.
     */
    handleDismissed(): boolean {
      queue.handleDismissed(nativeModal);
      const hadAppeared = shouldReportDismissal.current;
      shouldReportDismissal.current = false;
      return hadAppeared;
    },
  };
}
