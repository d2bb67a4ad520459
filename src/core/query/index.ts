export { enableRefetchOnReconnectAndFocus, useIsOnline } from './network';
export { queryClient } from './queryClient';
export { queryKeys } from './queryKeys';
