/** The state of the native modal on an iPhone. */
export interface NativeModalState {
  /**
   * `opening` and `closing` last until iOS reports the end. A modal that iOS does not show goes
   * directly from `opening` to `closed`.
   */
  phase: 'closed' | 'opening' | 'open' | 'closing';
  /**
   * Whether the modal renders its content. iOS closes only the topmost modal, so a closing modal
   * removes its content if other modals are open inside it.
   */
  hasContent: boolean;
}

export const INITIAL_MODAL_STATE: NativeModalState = { phase: 'closed', hasContent: true };

export type NativeModalEvent =
  | { type: 'show' }
  | { type: 'hide'; hasOpenModalsInside: boolean }
  /** iOS reports that the modal has appeared. */
  | { type: 'appeared' }
  /** iOS reports that the modal has closed. */
  | { type: 'disappeared' };

/**
 * Returns the next state. iOS can report an event late, when the app has already hidden or shown the
 * modal again. Such an event changes nothing.
 */
export function getNextModalState(
  state: NativeModalState,
  event: NativeModalEvent,
): NativeModalState {
  const { phase } = state;
  switch (event.type) {
    case 'show':
      return { phase: 'opening', hasContent: true };
    case 'appeared':
      return phase === 'opening' ? { ...state, phase: 'open' } : state;
    case 'hide':
      return {
        phase: phase === 'open' ? 'closing' : 'closed',
        hasContent: !event.hasOpenModalsInside,
      };
    case 'disappeared':
      return phase === 'closing' ? { ...state, phase: 'closed' } : state;
  }
}
