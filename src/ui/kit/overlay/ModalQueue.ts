/**
 * Max duration of a modal's animation. If the system has not reported the end by then, the queue
 * continues.
 */
const ANIMATION_TIMEOUT_MS = { animated: 700, notAnimated: 100 };

/**
 * How many times the queue checks whether the system has shown a modal. After the last check, the
 * queue tries to show the modal again.
 */
const SHOW_CHECK_COUNT = 4;
const SHOW_CHECK_INTERVAL_MS = 500;

/** Shows or hides a modal. Each modal has its own function, which also serves as the modal's id. */
type VisibilitySetter = (isShown: boolean) => void;

interface QueuedModal {
  setIsShown: VisibilitySetter;
  closeTimeoutMs: number;
  /**
   * `opening` and `closing` end when the system reports the end of the animation. If that event is
   * missing, a timer ends them.
   */
  state: 'waiting' | 'opening' | 'open' | 'closing' | 'closed';
  /**
   * Whether the owner has closed the modal. An opening modal is closed only after it has appeared.
   */
  isCloseRequested: boolean;
  /** Called when the closing animation has ended. */
  onClosed: (() => void)[];
}

/**
 * The modals of all queues that are currently on the screen, in the order in which they opened. The
 * last modal is on top.
 */
const modalsOnScreen: QueuedModal[] = [];

/**
 * Shows modals with the same parent one after another, because of three limits of iOS:
 *
 * - iOS shows only one modal of a parent at a time. A second modal that opens too early never
 *   appears.
 * - A modal that closes during its opening animation stays on the screen forever.
 * - No modal appears while the system shows a sheet of its own, such as the photo album. The queue
 *   retries until the modal appears.
 */
export class ModalQueue {
  /** The waiting and open modals. Only the first modal can be on the screen. */
  private readonly modals: QueuedModal[] = [];

  /**
   * Shows a modal as soon as the modals before it have closed. Returns a function that closes the
   * modal.
   */
  add(setIsShown: VisibilitySetter, isAnimated: boolean): () => void {
    const modal: QueuedModal = {
      setIsShown,
      closeTimeoutMs: isAnimated ? ANIMATION_TIMEOUT_MS.animated : ANIMATION_TIMEOUT_MS.notAnimated,
      state: 'waiting',
      isCloseRequested: false,
      onClosed: [],
    };
    this.modals.push(modal);
    this.showFirst();
    return () => this.requestClose(modal);
  }

  /** Call this when the system reports that a modal has appeared. */
  handleShown(setIsShown: VisibilitySetter): void {
    const modal = this.modals[0];
    if (modal?.setIsShown === setIsShown) this.finishOpening(modal);
  }

  /** Call this when the system reports that a modal has closed. */
  handleDismissed(setIsShown: VisibilitySetter): void {
    const modal = this.modals[0];
    if (modal?.setIsShown === setIsShown && modal.state === 'closing') this.finishClosing(modal);
  }

  /** Whether a modal has appeared and its owner has not closed it. */
  isOpen(setIsShown: VisibilitySetter): boolean {
    const modal = this.modals[0];
    return modal?.setIsShown === setIsShown && modal.state === 'open';
  }

  isEmpty(): boolean {
    return this.modals.length === 0;
  }

  private showFirst(): void {
    const modal = this.modals[0];
    if (modal?.state !== 'waiting') return;
    modal.state = 'opening';
    modalsOnScreen.push(modal);
    modal.setIsShown(true);
    this.checkIsShown(modal, SHOW_CHECK_COUNT);
  }

  /**
   * Retries if the modal does not appear. Uses several short timers instead of a long one: in a
   * busy app, timers fire late, and the event that the modal has appeared can still arrive between
   * two of them.
   */
  private checkIsShown(modal: QueuedModal, checksLeft: number): void {
    setTimeout(() => {
      if (modal.state !== 'opening' || modal.isCloseRequested) return;
      if (checksLeft > 1) this.checkIsShown(modal, checksLeft - 1);
      else this.retry(modal);
    }, SHOW_CHECK_INTERVAL_MS);
  }

  private retry(modal: QueuedModal): void {
    modal.setIsShown(false);
    modal.state = 'waiting';
    modalsOnScreen.splice(modalsOnScreen.indexOf(modal), 1);
    setTimeout(() => this.showFirst(), ANIMATION_TIMEOUT_MS.notAnimated);
  }

  private finishOpening(modal: QueuedModal): void {
    if (modal.state !== 'opening') return;
    modal.state = 'open';
    if (modal.isCloseRequested) this.startClosing(modal);
  }

  private requestClose(modal: QueuedModal): void {
    modal.isCloseRequested = true;
    switch (modal.state) {
      case 'waiting':
        this.finishClosing(modal);
        break;
      case 'open':
        this.startClosing(modal);
        break;
      case 'opening':
        // If the modal's component has unmounted, no event reports that the modal has appeared. So
        // continue after a delay.
        setTimeout(() => this.finishOpening(modal), ANIMATION_TIMEOUT_MS.notAnimated);
        break;
      case 'closing':
      case 'closed':
        break;
    }
  }

  private startClosing(modal: QueuedModal): void {
    modal.state = 'closing';
    modal.setIsShown(false);
    setTimeout(() => this.finishClosing(modal), modal.closeTimeoutMs);
  }

  private finishClosing(modal: QueuedModal): void {
    if (modal.state === 'closed') return;
    modal.state = 'closed';
    this.modals.splice(this.modals.indexOf(modal), 1);
    if (modalsOnScreen.includes(modal)) modalsOnScreen.splice(modalsOnScreen.indexOf(modal), 1);
    modal.onClosed.forEach((callback) => callback());
    this.showFirst();
  }
}

/** Runs the callback after the topmost modal has closed, or immediately if no modal is open. */
export function runAfterTopModal(callback: () => void): void {
  const topModal = modalsOnScreen.at(-1);
  if (topModal) topModal.onClosed.push(callback);
  else callback();
}
