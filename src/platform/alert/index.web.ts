import { alertQueue } from './queue';
import type { ShowAlert } from './types';

export { alertQueue, type DrawnAlert } from './queue';
export type { AlertButton, AlertOptions } from './types';

/** Browsers have no dialog with buttons of one's own, so the app's alert host draws it. */
export const showAlert: ShowAlert = (title, message, buttons = [], options) =>
  alertQueue.add({ title, message, buttons, options });
