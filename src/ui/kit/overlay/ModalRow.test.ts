import { ModalRow, onceTopHasGone } from './ModalRow';

const opened: (() => void)[] = [];

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  opened.splice(0).forEach((close) => close());
  jest.runAllTimers();
  jest.useRealTimers();
});

/** A modal of an iPhone, which says nothing by itself. */
function openModal(row: ModalRow) {
  const modal = { isShown: false, close: () => {}, say: (_: 'hasCome' | 'hasGone') => {} };
  const show = (isShown: boolean) => void (modal.isShown = isShown);
  modal.close = row.join(show, true);
  modal.say = (what) => row[what](show);
  opened.push(modal.close);
  return modal;
}

test('a dialog that follows another one opens when that has gone, and not before', () => {
  const row = new ModalRow();
  const first = openModal(row);
  const second = openModal(row);
  first.say('hasCome');
  expect([first.isShown, second.isShown]).toEqual([true, false]);

  first.close();
  expect([first.isShown, second.isShown]).toEqual([false, false]);
  first.say('hasGone');
  expect(second.isShown).toBe(true);
});

test('one that is closed on its way in goes when it has come', () => {
  const modal = openModal(new ModalRow());
  modal.close();
  expect(modal.isShown).toBe(true);
  modal.say('hasCome');
  expect(modal.isShown).toBe(false);
});

test('nobody waits for ever for one that says nothing, nor for one that has never come', () => {
  const row = new ModalRow();
  const silent = openModal(row);
  openModal(row).close();
  const last = openModal(row);
  silent.close();
  jest.advanceTimersByTime(1500);
  expect(last.isShown).toBe(true);
});

test('one that the system refuses, because it shows a sheet of its own, comes after that', () => {
  const row = new ModalRow();
  const modal = openModal(row);
  const next = openModal(row);
  jest.advanceTimersByTime(2050);
  expect(modal.isShown).toBe(false);
  jest.advanceTimersByTime(100);
  expect(modal.isShown).toBe(true);
  modal.say('hasCome');
  jest.advanceTimersByTime(5000);
  expect([modal.isShown, next.isShown]).toEqual([true, false]);
});

test('a busy app that hears late of a modal does not hide it', () => {
  const modal = openModal(new ModalRow());
  // Whatever was due meanwhile happens at once.
  jest.runOnlyPendingTimers();
  expect(modal.isShown).toBe(true);
  modal.say('hasCome');
  jest.advanceTimersByTime(5000);
  expect(modal.isShown).toBe(true);
});

test('what a menu leads to comes after the menu, also where that stands in another dialog', () => {
  const act = jest.fn();
  onceTopHasGone(act);
  expect(act).toHaveBeenCalledTimes(1);

  openModal(new ModalRow());
  const menu = openModal(new ModalRow());
  menu.say('hasCome');
  onceTopHasGone(act);
  menu.close();
  expect(act).toHaveBeenCalledTimes(1);
  menu.say('hasGone');
  expect(act).toHaveBeenCalledTimes(2);
});
