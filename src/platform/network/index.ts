export { isConnected, subscribeToConnectionChanges } from './connection';
export { useIsConnected } from './useIsConnected';
