import { Share } from 'react-native';
import type { ShareTextFunction } from './types';

export type { ShareResult } from './types';

export const shareText: ShareTextFunction = async (text) => {
  const { action, activityType } = await Share.share({ message: text });
  return { isShared: action === Share.sharedAction, target: activityType ?? undefined };
};
