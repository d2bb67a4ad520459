import type { AlertButton, AlertOptions } from './types';

/**
 * An alert that the app renders itself in browsers, because the dialogs of browsers cannot have
 * custom buttons.
 */
export interface QueuedAlert {
  id: number;
  title: string;
  message?: string;
  buttons: AlertButton[];
  options?: AlertOptions;
}

let alerts: readonly QueuedAlert[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

function setAlerts(newAlerts: readonly QueuedAlert[]): void {
  alerts = newAlerts;
  listeners.forEach((listener) => listener());
}

/** Alerts that the user has not closed yet. Only the first one is visible. */
export const alertQueue = {
  add: (alert: Omit<QueuedAlert, 'id'>) => setAlerts([...alerts, { ...alert, id: ++lastId }]),
  remove: (id: number) => setAlerts(alerts.filter((alert) => alert.id !== id)),
  first: (): QueuedAlert | undefined => alerts[0],
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};
