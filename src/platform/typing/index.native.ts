import { Platform } from 'react-native';
import { androidTyping } from './android';
import { iphoneTyping } from './iphone';

export const typing = Platform.OS === 'ios' ? iphoneTyping : androidTyping;
