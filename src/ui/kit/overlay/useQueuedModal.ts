// Import this file directly. The package's main entry point would also load every kind of
// navigator.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { createContext, useContext, useLayoutEffect, useReducer, useRef, useState } from 'react';
import { ModalQueue, type NativeModal } from './ModalQueue';
import { openWhenFocused } from './openWhenFocused';

const rootQueue = new ModalQueue();
/** The queue of the modals that are direct children of the same screen or modal. */
export const ModalQueueContext = createContext(rootQueue);

/**
 * The phases of a modal. The queue causes the events `show` and `hide`, and the system reports
 * `appeared`:
 *
 *     hidden -- show --> opening -- appeared --> open -- hide --> closed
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
   * Whether the modal renders its content. False once a modal with other modals inside begins to
   * close: iOS closes only the topmost modal, so the inner modals must disappear first.
   */
  hasContent: boolean;
}

type ModalEvent =
  { kind: 'show' } | { kind: 'hide'; hasNestedModals: boolean } | { kind: 'appeared' };

function reduceModalState(state: ModalState, event: ModalEvent): ModalState {
  switch (event.kind) {
    case 'show':
      return { phase: 'opening', hasContent: true };
    case 'hide':
      return {
        phase: state.phase === 'open' ? 'closed' : 'hidden',
        hasContent: !event.hasNestedModals,
      };
    case 'appeared':
      // If the queue has hidden the modal before this event arrived, keep the phase.
      return state.phase === 'opening' ? { ...state, phase: 'open' } : state;
  }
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
  const [{ phase, hasContent }, dispatch] = useReducer(reduceModalState, {
    phase: 'hidden',
    hasContent: true,
  });
  /**
   * Whether the modal has appeared since the last `onDismiss`. Not derived from `phase`, because
   * the modal may already be opening again when `onDismiss` arrives.
   */
  const hasAppeared = useRef(false);

  const [nativeModal] = useState((): NativeModal => ({
    show: () => dispatch({ kind: 'show' }),
    hide: () => dispatch({ kind: 'hide', hasNestedModals: !childQueue.isEmpty() }),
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
      dispatch({ kind: 'appeared' });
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
