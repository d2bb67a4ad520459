export { isConnected, subscribeNetwork } from './connection';
export { useIsConnected } from './useIsConnected';
