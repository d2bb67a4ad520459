import { Share } from 'react-native';
import type { ShareText } from './types';

export type { ShareResult } from './types';

export const shareText: ShareText = async (text) => {
  const { action, activityType } = await Share.share({ message: text });
  return { isShared: action === Share.sharedAction, target: activityType ?? undefined };
};
