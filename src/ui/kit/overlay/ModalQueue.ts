/**
 * Max duration of a modal's closing animation. After this time, the queue continues even if the
 * system has not reported the end of the animation.
 */
const ANIMATION_TIMEOUT_MS = 700;

/**
 * The timeout for a modal without an animation. If the system does not report that the modal has
 * appeared or disappeared, the queue continues after this time.
 */
const MODAL_EVENT_TIMEOUT_MS = 100;

/**
 * The queue checks every 500 ms whether a modal has appeared. After this number of checks, the
 * queue tries to show the modal again.
 */
const VISIBILITY_CHECK_COUNT = 4;
const VISIBILITY_CHECK_INTERVAL_MS = 500;

/**
 * Shows and hides a modal on the screen. The queue identifies the modal by this object, so a
 * component must use the same object as long as it is mounted.
 */
export interface NativeModal {
  show: () => void;
  hide: () => void;
}

/**
 * The states of a modal in the queue.
 *
 * | state     | event                                    | next state                          |
 * | --------- | ---------------------------------------- | ----------------------------------- |
 * | waiting   | no other modal is before it              | opening: the queue shows the modal  |
 * | waiting   | its owner closes it                      | closed                              |
 * | opening   | the system reports that it is open       | open                                |
 * | opening   | it has not appeared after several checks | retrying: the queue hides the modal |
 * | opening   | its owner closes it                      | cancelled                           |
 * | retrying  | a short delay has passed                 | opening: the queue shows the modal  |
 * | retrying  | its owner closes it                      | closed                              |
 * | cancelled | it has appeared, or a timeout has passed | closing: the queue hides the modal  |
 * | open      | its owner closes it                      | closing: the queue hides the modal  |
 * | closing   | it has closed, or a timeout has passed   | closed: the next modal opens        |
 */
type QueuedModalState =
  'waiting' | 'opening' | 'retrying' | 'cancelled' | 'open' | 'closing' | 'closed';

interface QueuedModal {
  nativeModal: NativeModal;
  closeTimeoutMs: number;
  state: QueuedModalState;
  /** The timeout of the current state, in case the system does not report the expected event. */
  timer?: ReturnType<typeof setTimeout>;
  /** Called when the closing animation has ended. */
  onClosed: (() => void)[];
}

/**
 * The modals that are currently on the screen, from all queues. The modal that opened last is on
 * top, and is the last in the list.
 */
let modalsOnScreen: readonly QueuedModal[] = [];

const isOnScreen = ({ state }: QueuedModal): boolean =>
  state !== 'waiting' && state !== 'retrying' && state !== 'closed';

/**
 * Changes the state of a modal. Calls `timeout.run` after `timeout.delayMs`, unless the state has
 * changed again by then.
 */
function changeModalState(
  modal: QueuedModal,
  state: QueuedModalState,
  timeout?: { delayMs: number; run: () => void },
): void {
  clearTimeout(modal.timer);
  modal.state = state;
  modal.timer = timeout && setTimeout(timeout.run, timeout.delayMs);
  if (!isOnScreen(modal)) modalsOnScreen = modalsOnScreen.filter((other) => other !== modal);
  else if (!modalsOnScreen.includes(modal)) modalsOnScreen = [...modalsOnScreen, modal];
}

/** Runs the callback after the topmost modal has closed, or immediately if no modal is open. */
export function runAfterTopModalCloses(callback: () => void): void {
  const topModal = modalsOnScreen.at(-1);
  if (topModal) topModal.onClosed.push(callback);
  else callback();
}

/**
 * Shows modals with the same parent one after another. On iOS, a second modal never appears if it
 * opens before the first modal has closed. The queue also works around two other limitations:
 * - A modal that closes during its own opening animation stays on the screen forever. So native
 *   modals open without an animation, and get a short time to appear before the queue closes them.
 * - iOS shows no modal in front of its own sheets, such as the photo album. So the queue retries
 *   until the modal appears.
 */
export class ModalQueue {
  /**
   * The first modal is on the screen, and the others wait until it has closed. A modal is in the
   * list twice if it opens again while it is still closing.
   */
  private readonly modals: QueuedModal[] = [];

  /**
   * Shows a modal as soon as the modals before it have closed. Returns a function that closes the
   * modal.
   */
  add(nativeModal: NativeModal, isAnimated: boolean): () => void {
    const modal: QueuedModal = {
      nativeModal,
      closeTimeoutMs: isAnimated ? ANIMATION_TIMEOUT_MS : MODAL_EVENT_TIMEOUT_MS,
      state: 'waiting',
      onClosed: [],
    };
    this.modals.push(modal);
    this.showFirst();
    return () => this.close(modal);
  }

  /** Call this when the system reports that a modal has appeared. */
  handleShown(nativeModal: NativeModal): void {
    const modal = this.modals[0];
    if (modal?.nativeModal !== nativeModal) return;
    if (modal.state === 'opening') changeModalState(modal, 'open');
    if (modal.state === 'cancelled') this.startClosing(modal);
  }

  /** Call this when the system reports that a modal has closed. */
  handleDismissed(nativeModal: NativeModal): void {
    const modal = this.modals[0];
    if (modal?.nativeModal === nativeModal && modal.state === 'closing') this.finishClosing(modal);
  }

  isEmpty(): boolean {
    return this.modals.length === 0;
  }

  private showFirst(): void {
    const modal = this.modals[0];
    if (modal?.state === 'waiting') this.show(modal);
  }

  private show(modal: QueuedModal): void {
    this.waitUntilShown(modal, VISIBILITY_CHECK_COUNT);
    modal.nativeModal.show();
  }

  /**
   * If the system does not report in time that the modal has appeared, shows the modal again. Uses
   * several short timers instead of a long one, so that a busy app can handle a late report between
   * them.
   */
  private waitUntilShown(modal: QueuedModal, checksLeft: number): void {
    const check = () => {
      if (checksLeft > 1) this.waitUntilShown(modal, checksLeft - 1);
      else this.retry(modal);
    };
    changeModalState(modal, 'opening', { delayMs: VISIBILITY_CHECK_INTERVAL_MS, run: check });
  }

  private retry(modal: QueuedModal): void {
    changeModalState(modal, 'retrying', {
      delayMs: MODAL_EVENT_TIMEOUT_MS,
      run: () => this.show(modal),
    });
    modal.nativeModal.hide();
  }

  private close(modal: QueuedModal): void {
    switch (modal.state) {
      case 'waiting':
      case 'retrying':
        this.finishClosing(modal);
        break;
      case 'open':
        this.startClosing(modal);
        break;
      case 'opening':
        // Close the modal once it has appeared. The system does not report this event if the
        // component has unmounted, so use a timeout as well.
        changeModalState(modal, 'cancelled', {
          delayMs: MODAL_EVENT_TIMEOUT_MS,
          run: () => this.startClosing(modal),
        });
        break;
      case 'cancelled':
      case 'closing':
      case 'closed':
        break;
    }
  }

  private startClosing(modal: QueuedModal): void {
    changeModalState(modal, 'closing', {
      delayMs: modal.closeTimeoutMs,
      run: () => this.finishClosing(modal),
    });
    modal.nativeModal.hide();
  }

  private finishClosing(modal: QueuedModal): void {
    changeModalState(modal, 'closed');
    this.modals.splice(this.modals.indexOf(modal), 1);
    try {
      modal.onClosed.forEach((callback) => callback());
    } finally {
      // A callback that throws must not block the modals that are still waiting.
      this.showFirst();
    }
  }
}
