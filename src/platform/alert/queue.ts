import type { AlertButton, AlertOptions } from './types';

/** A dialog that the app draws itself, where the system offers none. */
export interface DrawnAlert {
  id: number;
  title: string;
  message?: string;
  buttons: AlertButton[];
  options?: AlertOptions;
}

let waiting: readonly DrawnAlert[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

function replaceWaiting(next: readonly DrawnAlert[]) {
  waiting = next;
  listeners.forEach((notify) => notify());
}

/** The dialogs wait for one another; the host draws the first. */
export const alertQueue = {
  add: (alert: Omit<DrawnAlert, 'id'>) => replaceWaiting([...waiting, { ...alert, id: ++lastId }]),
  remove: (id: number) => replaceWaiting(waiting.filter((alert) => alert.id !== id)),
  first: (): DrawnAlert | undefined => waiting[0],
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
