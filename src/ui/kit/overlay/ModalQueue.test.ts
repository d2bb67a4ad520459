import { ModalQueue, runAfterTopModalCloses } from './ModalQueue';

const closeFunctions: (() => void)[] = [];

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  closeFunctions.splice(0).forEach((close) => close());
  jest.runAllTimers();
  jest.useRealTimers();
});

/**
 * Adds a modal to the queue. `appear` and `disappear` simulate the system's reports that the modal
 * has appeared or closed.
 */
function openModal(queue: ModalQueue) {
  const modal = { isShown: false, close: () => {}, appear: () => {}, disappear: () => {} };
  const nativeModal = {
    show: () => void (modal.isShown = true),
    hide: () => void (modal.isShown = false),
  };
  modal.close = queue.add(nativeModal, true);
  modal.appear = () => queue.handleShown(nativeModal);
  modal.disappear = () => queue.handleDismissed(nativeModal);
  closeFunctions.push(modal.close);
  return modal;
}

test('the second modal opens only after the first one has closed', () => {
  const queue = new ModalQueue();
  const first = openModal(queue);
  const second = openModal(queue);
  first.appear();
  expect([first.isShown, second.isShown]).toEqual([true, false]);

  first.close();
  expect([first.isShown, second.isShown]).toEqual([false, false]);
  first.disappear();
  expect(second.isShown).toBe(true);
});

test('a modal that is closed while it opens is hidden only after it has appeared', () => {
  const modal = openModal(new ModalQueue());
  modal.close();
  expect(modal.isShown).toBe(true);
  modal.appear();
  expect(modal.isShown).toBe(false);
});

test('a modal without events, or one closed before it opened, does not block the next one', () => {
  const queue = new ModalQueue();
  const withoutEvents = openModal(queue);
  openModal(queue).close();
  const last = openModal(queue);
  withoutEvents.close();
  jest.advanceTimersByTime(1500);
  expect(last.isShown).toBe(true);
});

test('a modal that the system refuses to show is retried until it appears', () => {
  const queue = new ModalQueue();
  const modal = openModal(queue);
  const next = openModal(queue);
  jest.advanceTimersByTime(2050);
  expect(modal.isShown).toBe(false);
  jest.advanceTimersByTime(100);
  expect(modal.isShown).toBe(true);
  modal.appear();
  jest.advanceTimersByTime(5000);
  expect([modal.isShown, next.isShown]).toEqual([true, false]);
});

test('a modal that opens during a retry does not show the first one too early', () => {
  const queue = new ModalQueue();
  const modal = openModal(queue);
  jest.advanceTimersByTime(2050);
  openModal(queue);
  expect(modal.isShown).toBe(false);
  jest.advanceTimersByTime(100);
  expect(modal.isShown).toBe(true);
});

test('a busy app that receives the event late does not hide the modal', () => {
  const modal = openModal(new ModalQueue());
  // A busy app first runs all its delayed timers, and only then receives the event that the modal
  // has appeared.
  jest.runOnlyPendingTimers();
  expect(modal.isShown).toBe(true);
  modal.appear();
  jest.advanceTimersByTime(5000);
  expect(modal.isShown).toBe(true);
});

test('a callback runs after the topmost modal has closed, also if that is in another queue', () => {
  const callback = jest.fn();
  runAfterTopModalCloses(callback);
  expect(callback).toHaveBeenCalledTimes(1);

  openModal(new ModalQueue());
  const menu = openModal(new ModalQueue());
  menu.appear();
  runAfterTopModalCloses(callback);
  menu.close();
  expect(callback).toHaveBeenCalledTimes(1);
  menu.disappear();
  expect(callback).toHaveBeenCalledTimes(2);
});

test('a callback that throws does not block the next modal', () => {
  const queue = new ModalQueue();
  const menu = openModal(queue);
  const next = openModal(queue);
  menu.appear();
  runAfterTopModalCloses(() => {
    throw new Error('no album');
  });
  menu.close();
  expect(menu.disappear).toThrow('no album');
  expect(next.isShown).toBe(true);
});
