export { keyValueStore } from './store';
export type { KeyValueStore } from './types';
