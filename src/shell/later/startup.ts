/** Loads right after the first page, before everything else. */
export { StartupTasks } from '../start/StartupTasks';
