import type { CreateCallRoom } from './types';

export const createCallRoom: CreateCallRoom = () => {
  throw new Error('Not there yet');
};
