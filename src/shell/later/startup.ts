/** Components that are loaded directly after the first page and the sign-in. */
export { StartupTasks } from '../start/StartupTasks';
