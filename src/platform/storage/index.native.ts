import 'expo-sqlite/localStorage/install';

export { keyValueStore } from './store';
export type { KeyValueStore } from './types';
