/**
 * Services that run while the app is open. Browsers load this file after the first page, so that
 * the first page appears sooner.
 */
export { StartupTasks } from '../start/StartupTasks';
