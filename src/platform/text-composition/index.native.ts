import { Platform } from 'react-native';
import { androidTextComposition } from './androidTextComposition';
import { iphoneTextComposition } from './iphoneTextComposition';

export const textComposition =
  Platform.OS === 'ios' ? iphoneTextComposition : androidTextComposition;
