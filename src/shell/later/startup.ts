/** Components that are loaded directly after the first page and the sign-in screen. */
export { StartupTasks } from '../start/StartupTasks';
