import { readContent, type LocalMessage } from '@/model';

/** It holds real money, so that it outlasts the answer with which it came. */
export const isRedPacket = ({ content }: LocalMessage): boolean =>
  readContent(content).type === 'red_packet';
