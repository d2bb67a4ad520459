import { alertQueue } from './alertQueue';
import type { ShowAlert } from './types';

export { alertQueue, type QueuedAlert } from './alertQueue';
export type { AlertButton, AlertOptions } from './types';

/** Browser dialogs cannot have custom buttons, so the app renders alerts itself. */
export const showAlert: ShowAlert = (title, message, buttons = [], options) =>
  alertQueue.add({ title, message, buttons, options });
