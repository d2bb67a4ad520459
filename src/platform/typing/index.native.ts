import { Platform } from 'react-native';
import { iphoneTyping } from './iphone';
import type { Typing } from './types';

/** Android's fields take no more than fits, whatever writes into them. */
const androidTyping: Typing = {
  limitsFields: true,
  isMakingWord: () => false,
  finishWord: (goOn) => goOn(),
};

export const typing = Platform.OS === 'ios' ? iphoneTyping : androidTyping;
