export type * from './types';
export { useTrtcCall } from './useTrtcCall';
