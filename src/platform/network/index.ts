export { isConnected, subscribeToNetwork } from './connection';
export { useIsConnected } from './useIsConnected';
