export { createCallRoom } from './createCallRoom';
export type { CallRoom, RoomEvent, RoomEvents, RoomListener, RoomParams } from './types';
