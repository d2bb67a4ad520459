import { Platform } from 'react-native';
import { androidImeCompositionHandler } from './androidImeCompositionHandler';
import { iphoneImeCompositionHandler } from './iphoneImeCompositionHandler';

export const imeCompositionHandler =
  Platform.OS === 'ios' ? iphoneImeCompositionHandler : androidImeCompositionHandler;
